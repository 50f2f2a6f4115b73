/*
 * Splits a settings text such as "Fix2266;Speed=1.5" into keys and values and reads them back as
 * typed values. The map holds strings only, and each typed getter parses anew what TryGetString
 * returns. A missing key and a key with an empty value look the same to those getters;
 * TryGetString and Exists tell them apart.
 */
#include "match3/core/session/configuration.h"

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/basics/parse_number.h"

namespace match3 {

MatchGameConfiguration::MatchGameConfiguration(std::string_view text) {
    // The step cuts off the piece and its semicolon; after the last piece end is npos, which
    // empties the text and stops the loop.
    for (std::size_t end = 0; end != text.npos; text.remove_prefix(end == text.npos ? text.size() : end + 1)) {
        end = text.find(';');
        const std::string_view piece = text.substr(0, end);
        const std::size_t equals = piece.find('=');
        if (equals == piece.npos) {
            TryAddKeyValue(piece, "");
        } else if (piece.find('=', equals + 1) == piece.npos) {
            TryAddKeyValue(piece.substr(0, equals), piece.substr(equals + 1));
        } else {
            foundation::LogUtils::WarningLog("Cannot parse key-value " + std::string(piece));
        }
    }
}

std::optional<std::string> MatchGameConfiguration::TryGetString(std::string_view key) const {
    const std::string* const value = m_keyValues.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<int> MatchGameConfiguration::TryGetInt(std::string_view key) const {
    return ParseNumber<int>(TryGetString(key).value_or(""));
}
std::optional<float> MatchGameConfiguration::TryGetFloat(std::string_view key) const {
    return ParseNumber<float>(TryGetString(key).value_or(""));
}

std::optional<bool> MatchGameConfiguration::TryGetBoolean(std::string_view key) const {
    const std::string value = TryGetString(key).value_or("");
    if (engine::IsSameIgnoringCase(value, "True")) return true;
    if (engine::IsSameIgnoringCase(value, "False")) return false;
    return std::nullopt;
}

}  // namespace match3
