#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <tuple>

namespace config {

// A version of the app: "1.4" or "1.4.2".
struct VersionNumber {
    int Major = 0, Minor = 0, Fix = 0;
    bool Valid = false;  // the text had two numbers at least

    VersionNumber() = default;
    explicit VersionNumber(std::string_view text);

    // The version as text, always with all three numbers.
    std::string ToString() const;

    friend std::strong_ordering operator<=>(const VersionNumber& a, const VersionNumber& b) {
        return std::tie(a.Major, a.Minor, a.Fix) <=> std::tie(b.Major, b.Minor, b.Fix);
    }
    friend bool operator==(const VersionNumber& a, const VersionNumber& b) { return (a <=> b) == 0; }
};

}  // namespace config
