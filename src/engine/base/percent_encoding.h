#pragma once

#include <string>
#include <string_view>

namespace engine {

// For an address: the bytes of everything but letters, digits and the characters of `spared` as "%2F".
std::string PercentEncode(std::string_view text, std::string_view spared);

}  // namespace engine
