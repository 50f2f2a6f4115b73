#include "rules/board/runtime/avatar_utils.h"

#include "engine/base/enum_names.h"

namespace board {

static constexpr std::string_view k_tokenNamePrefix = account::GameAccountPlayerToken::k_tokenNamePrefix;

engine::List<BoardTokenEnum> AvatarUtils::UnlockableTokens() {
    const auto& all = engine::EnumValues<BoardTokenEnum>();
    return {all.begin() + DefaultTokens().Count(), all.end()};
}

std::string AvatarUtils::BuildTokenIdentifier(std::string_view tokenName) { return std::string(k_tokenNamePrefix).append(tokenName); }

std::string AvatarUtils::TokenIdentifierToTokenName(std::string identifier) {
    for (std::size_t place = 0; (place = identifier.find(k_tokenNamePrefix, place)) != identifier.npos;) {
        identifier.erase(place, k_tokenNamePrefix.size());
    }
    return identifier;
}

std::optional<BoardTokenEnum> AvatarUtils::TryGetBoardTokenEnumFromString(std::string_view key) {
    for (const BoardTokenEnum token : engine::EnumValues<BoardTokenEnum>()) {
        if (engine::EnumName(token) == key) return token;
    }
    return std::nullopt;
}

}  // namespace board
