#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "rules/account/facets/player_profile.h"

namespace board {

using account::BoardTokenEnum;

// The names of the figures. An identifier, such as "Token_Cat", is the tag that marks a figure as the player's.
struct AvatarUtils {
    static engine::List<BoardTokenEnum> DefaultTokens() { return {BoardTokenEnum::Car, BoardTokenEnum::Dog, BoardTokenEnum::Hat}; }
    static engine::List<BoardTokenEnum> UnlockableTokens();

    static std::string BuildTokenIdentifier(std::string_view tokenName);
    static std::string TokenIdentifierToTokenName(std::string identifier);
    static std::optional<BoardTokenEnum> TryGetBoardTokenEnumFromString(std::string_view key);
};

}  // namespace board
