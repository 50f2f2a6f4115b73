/*
 * Replaces secrets in texts with stars. MaskSecrets looks at the first character: a text that
 * begins like JSON is parsed and MaskMembers walks through it, the rest goes to MaskParameters.
 * Texts inside the JSON go back to MaskSecrets, so JSON or a query within a member is masked too.
 */
#include "services/backend/transport/secret_mask.h"

#include <algorithm>
#include <array>

#include "engine/base/text.h"
#include "engine/data/value.h"
#include "services/backend/transport/http_headers.h"

namespace backend {

namespace {

constexpr const char* k_stars = "***";

// Masks the secret members, at any depth. Returns whether there were any.
bool MaskMembers(engine::Value& value, bool isSecret = false) {
    bool isChanged = false;
    if (value.IsObject()) {
        for (auto& [name, member] : value.AsObject()) isChanged |= MaskMembers(member, isSecret || IsSecretName(name));
        return isChanged;
    }
    if (value.IsArray()) {
        for (engine::Value& item : value.AsArray()) isChanged |= MaskMembers(item, isSecret);
        return isChanged;
    }
    const engine::Value before = value;
    if (!isSecret && value.IsText()) value = MaskSecrets(value.AsText());
    // Numbers and texts become stars; booleans, nulls and empty texts stay as they are, even under
    // a secret name.
    if (isSecret && (value.IsNumber() || value.IsText()) && value != engine::Value("")) value = k_stars;
    return value != before;
}

// Masks the values of secret parameters in a query or form, "a=1&code=7f3e", and in addresses that contain one.
std::string MaskParameters(std::string_view text) {
    constexpr std::string_view k_ends = "?&#; \n\"'";
    std::string masked;
    for (std::size_t equals; (equals = text.find('=')) != text.npos;) {
        const std::string_view before = text.substr(0, equals);
        // When no delimiter is found, npos + 1 wraps to 0, so the name begins at the start.
        const std::string_view name = before.substr(before.find_last_of(k_ends) + 1);
        masked.append(before).append("=");
        text.remove_prefix(equals + 1);
        if (name != "code" && !IsSecretName(name)) continue;
        masked += k_stars;
        // In "a=1&code=7f3e" the second round finds the name code, adds the stars and drops 7f3e,
        // which gives "a=1&code=***".
        text.remove_prefix(std::min(text.find_first_of(k_ends), text.size()));
    }
    return masked.append(text);
}

}  // namespace

bool IsSecretName(std::string_view name) {
    constexpr std::array k_words{"secret", "password", "authorization", "cookie", "verifier", "authcode"};
    std::string letters = engine::ToLower(name);
    // Access_Token and access-token both become accesstoken. The word token counts only at the
    // end, so tokenType isn't secret.
    std::erase_if(letters, [](char letter) { return letter == '-' || letter == '_'; });
    return letters.ends_with("token") || std::ranges::any_of(k_words, [&](const char* word) { return letters.find(word) != letters.npos; });
}

std::string MaskSecrets(std::string_view text) {
    const std::string_view start = engine::Trim(text).substr(0, 1);
    if (start != "{" && start != "[") return MaskParameters(text);
    try {
        engine::Value json = engine::ParseJson(text);
        return MaskMembers(json) ? engine::WriteJson(json) : std::string(text);
    } catch (const engine::SyntaxError&) {
        return MaskedBody(text);
    }
}

}  // namespace backend
