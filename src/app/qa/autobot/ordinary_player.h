#pragma once

#include <cstdint>

#include "app/qa/autobot/autobot_settings.h"
#include "app/qa/autobot/best_move_player.h"
#include "engine/base/random.h"

namespace engine {
class Assets;
}

namespace qa {

// The player for whom levels and rewards are balanced. He sees only some of the possible moves each time, likes to make bombs and to set
// them off, and cares for the level's goals when nothing is more tempting. The same seed gives the same player.
class OrdinaryPlayer {
public:
    OrdinaryPlayer(engine::Assets& assets, std::uint64_t seed);

    // Makes a move. Returns false while the player sees nothing that he could do; the next call looks again.
    bool TryPlayMove(match3::IMatchGameSession& session) { return m_player.TryPlayMove(session).has_value(); }

private:
    AutobotSettings m_settings;
    engine::Random m_eyes;
    BestMovePlayer m_player;
};

}  // namespace qa
