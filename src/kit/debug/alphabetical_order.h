#pragma once

#include <string>

namespace debug {

// As in a dictionary, not by character codes: "apple" before "Banana".
struct AlphabeticalOrder {
    bool operator()(const std::string& a, const std::string& b) const;
};

}  // namespace debug
