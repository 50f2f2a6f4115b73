#pragma once

#include "stand_ins/server/call.h"

namespace stand_ins {

// The player's row in the table clan_members; refuses the call with 403 unless the player is in that clan.
inline Row MemberOf(const Call& call, const std::string& clan, const std::string& player) {
    const auto member = call.Db().First("SELECT * FROM clan_members WHERE clan = ? AND player = ?", {clan, player});
    if (!member) throw Refusal(403, "The player is not in this clan");
    return *member;
}

}  // namespace stand_ins
