#pragma once

#include <string>

namespace debug {

// The order of a dictionary, not of character codes: "apple" comes before "Banana".
struct AlphabeticalOrder {
    bool operator()(const std::string& a, const std::string& b) const;
};

}  // namespace debug
