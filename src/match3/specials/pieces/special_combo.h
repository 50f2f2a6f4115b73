#pragma once

#include <string_view>

namespace match3 {

// The type of the special that two swapped specials make together, in either order; empty for a pair that makes none.
std::string_view GetComboEntityTypeToCreate(std::string_view type1, std::string_view type2);

}  // namespace match3
