#pragma once

#include <string_view>

#include "kit/foundation/debug.h"

namespace foundation {

// Logs an error when nothing is put into a text's place, for the player reads a gap there: "Win more of these in !"
inline void ReportGap(std::string_view text, std::string_view parameter) {
    static const StandardDebugProvider s_debug("Texts");
    if (parameter.empty()) s_debug.ErrorFormat("Nothing fills a gap in \"{}\"", text);
}

}  // namespace foundation
