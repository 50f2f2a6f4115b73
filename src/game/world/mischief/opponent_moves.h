#pragma once

#include <functional>

#include "engine/base/list.h"
#include "rules/board/framework/presenters.h"

namespace engine {
class Random;
}

namespace world {

// Works out where opponents may stand and go on a ring of tiles. It changes nothing.
struct OpponentMoves {
    static constexpr int k_maxOpponentAvatarMovement = 12;

    int tileCount = 0;
    std::function<bool(int tile)> canHoldOpponent;
    int playerTile = 0;
    int playerReach = 0;  // how many tiles the player's next roll can bring at most
    bool isMeetingAllowed = true;

    // Places for new opponents: evenly round the board from the player on, each on a tile of its own; fewer where there is no room.
    engine::List<int> ChooseFirstTiles(int count) const;
    // How far a tile lies behind the player; a whole lap for the player's own.
    int DistanceToPlayer(int tile) const { return tileCount - (tile - playerTile + tileCount) % tileCount; }
    // How many tiles an opponent goes; 0 if it stays. It never goes onto or past the player. While a meeting is allowed it prefers
    // tiles within the player's reach, else tiles out of it.
    int ChooseOpponentAvatarRolledAmount(const board::AvatarModel& opponent, const engine::List<const board::AvatarModel*>& all,
                                         engine::Random& random) const;
    bool DoTileRangesOverlap(int startTileIndex, int endTileIndex, int targetTileIndex) const;
};

// Whether the opponent stands on the tile and has not moved yet.
inline bool IsParkedOn(const board::AvatarModel& opponent, int tile) { return opponent.TileId == tile && opponent.DestinationTileId == -1; }

}  // namespace world
