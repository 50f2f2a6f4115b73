#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"

namespace match3 {

// Flags that switch fixes of the engine on, for a build or an experiment: "Fix2266;Speed=1.5".
class MatchGameConfiguration {
public:
    // Makes pieces that lie still but have no match group yet count as arriving.
    static constexpr std::string_view k_Fix2266 = "Fix2266";

    MatchGameConfiguration() = default;
    // The text has keys and values between semicolons; a piece with two equals signs is skipped with a warning.
    explicit MatchGameConfiguration(std::string_view text);

    void TryAddKeyValue(std::string_view key, std::string_view value) { m_keyValues.Set(key, std::string(value)); }
    bool RemoveKey(std::string_view key) { return m_keyValues.Remove(key); }

    // Whether the key is there, also without a value.
    bool Exists(std::string_view key) const { return m_keyValues.Contains(key); }
    std::optional<std::string> TryGetString(std::string_view key) const;
    std::optional<int> TryGetInt(std::string_view key) const;
    std::optional<float> TryGetFloat(std::string_view key) const;
    std::optional<bool> TryGetBoolean(std::string_view key) const;  // reads "true" and "false", in capitals or not

private:
    engine::OrderedMap<std::string, std::string> m_keyValues;
};

}  // namespace match3
