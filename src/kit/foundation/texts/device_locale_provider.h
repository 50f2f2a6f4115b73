#pragma once

#include <optional>
#include <string>
#include <vector>

namespace foundation {

// A language that the player prefers on the device.
struct DeviceLocaleRepresentation {
    std::string LanguageCode;               // "zh"
    std::string CountryCode;                // "TW"; may be empty
    std::optional<std::string> ScriptCode;  // "Hant"; none where the device doesn't tell
};

class IDeviceLocaleProvider {
public:
    virtual ~IDeviceLocaleProvider() = default;
    // The player's languages, the most preferred one first.
    virtual std::vector<DeviceLocaleRepresentation> GetPreferredLocales() const = 0;
};

class DeviceLocaleProvider : public IDeviceLocaleProvider {
public:
    std::vector<DeviceLocaleRepresentation> GetPreferredLocales() const override;
};

// Stands in for a device that is set to American English.
class DummyDeviceLocaleProvider : public IDeviceLocaleProvider {
public:
    std::vector<DeviceLocaleRepresentation> GetPreferredLocales() const override { return {{"en", "US", "Latn"}}; }
};

}  // namespace foundation
