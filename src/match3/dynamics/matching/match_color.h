#pragma once

namespace match3 {

// What colour pieces match by. Only equal values match, so a wildcard matches wildcards.
enum class MatchColorEnum { Wildcard, Red, Yellow, Blue, Green, Pink, Orange, Purple, Cyan };

}  // namespace match3
