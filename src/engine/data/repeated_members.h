#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The members that stand twice in one object of a JSON text, each by its place, "Prices.Coins". Whoever reads the text gets the last one
// and hears nothing of the others.
std::vector<std::string> FindRepeatedMembers(std::string_view json);

}  // namespace engine
