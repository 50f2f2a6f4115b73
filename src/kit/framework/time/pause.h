#pragma once

#include "engine/base/date_time.h"

namespace framework {

// Whether a pause of such a length, which was to end then, is over. The trusted time goes back when the server corrects it, by
// days if the phone's clock was wrong; that makes no pause longer.
inline bool IsPauseOver(engine::DateTime now, engine::DateTime end, engine::TimeSpan length) { return now >= end || end - now > length; }

}  // namespace framework
