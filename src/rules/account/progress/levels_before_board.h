#pragma once

namespace account {

// An account keeps under this key how many levels its player, who is new, has still to win before he sees the board. They begin by
// themselves, one after the other, and can't be given up.
inline constexpr const char* k_levelsBeforeBoardKey = "M3_DIV_REM";

}  // namespace account
