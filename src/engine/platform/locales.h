#pragma once

#include <string>
#include <vector>

namespace engine {

// A language as the device names it: "pt", "BR".
struct DeviceLocale {
    std::string language;
    std::string country;  // may be empty
};

// The languages that the player has chosen for the device, the preferred one first.
std::vector<DeviceLocale> PreferredLocales();

}  // namespace engine
