#pragma once

#include <algorithm>

#include "engine/base/date_time.h"

namespace framework {

// Whether a pause of the given length, which was to last until `end`, is over. The trusted time goes back when the server corrects
// it, by days if the phone's clock was wrong; a pause doesn't become longer by that.
inline bool IsPauseOver(engine::DateTime now, engine::DateTime end, engine::TimeSpan length) { return now >= end || end - now > length; }

// An exponential back-off for a server that refuses or is out of order: a pause of a second after the first failure, twice as long
// after each further one, and a minute at most, unless its owner says otherwise.
class PauseAfterFailures {
public:
    engine::TimeSpan Length() const { return engine::TimeSpan::Seconds(m_seconds); }
    bool IsOver(engine::DateTime now) const { return IsPauseOver(now, m_end, engine::TimeSpan::Seconds(m_seconds)); }
    void OnResult(bool isSuccess, engine::DateTime now, int longestSeconds = 60) {
        m_seconds = isSuccess ? 0 : std::clamp(2 * m_seconds, 1, longestSeconds);
        m_end = now + engine::TimeSpan::Seconds(m_seconds);
    }

private:
    int m_seconds = 0;
    engine::DateTime m_end;
};

}  // namespace framework
