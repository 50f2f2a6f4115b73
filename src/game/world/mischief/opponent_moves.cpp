/*
 * Computes places and steps for opponents by index arithmetic modulo tileCount, which must
 * therefore be above zero. Both choices test canHoldOpponent, so that function has to be set
 * first.
 */
#include "game/world/mischief/opponent_moves.h"

#include "engine/base/random.h"

namespace world {

engine::List<int> OpponentMoves::ChooseFirstTiles(int count) const {
    engine::List<int> tiles;
    for (int tile = playerTile; tiles.Count() < count;) {
        // With 40 tiles, the player on 0 and three opponents the step is 40 / 4 = 10, which gives
        // tiles 10, 20 and 30.
        tile = (tile + tileCount / (count + 1)) % tileCount;
        for (int skipped = 0; !canHoldOpponent(tile) || tiles.Contains(tile); tile = (tile + 1) % tileCount) {
            if (++skipped == tileCount) return tiles;
        }
        tiles.Add(tile);
    }
    return tiles;
}

int OpponentMoves::ChooseOpponentAvatarRolledAmount(const board::AvatarModel& opponent, const engine::List<const board::AvatarModel*>& all,
                                                    engine::Random& random) const {
    if (opponent.TileId == playerTile) return 0;
    engine::List<int> candidates, preferred;
    // With 40 tiles, the player on 0 and the opponent on 35 the distance is 5, so offsets 1 to 4
    // are tried.
    for (int offset = 1; offset <= k_maxOpponentAvatarMovement && offset < DistanceToPlayer(opponent.TileId); ++offset) {
        const int tile = (opponent.TileId + offset) % tileCount;
        const bool isTaken = std::ranges::any_of(all, [&](const board::AvatarModel* other) {
            return (other != &opponent && other->DestinationTileId == tile) || IsParkedOn(*other, tile);
        });
        if (isTaken || !canHoldOpponent(tile)) continue;
        candidates.Add(offset);
        if (DoTileRangesOverlap(playerTile, playerTile + playerReach, tile) == isMeetingAllowed) preferred.Add(offset);
    }
    if (candidates.empty()) return 0;
    return random.Choose(preferred.empty() ? candidates : preferred);
}

bool OpponentMoves::DoTileRangesOverlap(int startTileIndex, int endTileIndex, int targetTileIndex) const {
    const int start = startTileIndex % tileCount, end = endTileIndex % tileCount, target = targetTileIndex % tileCount;
    // A range across tile 0 has its end below its start: 35 to 47 on 40 tiles becomes 35 to 7, and
    // holds 38 and 3.
    return start < end ? start <= target && target <= end : target >= start || target <= end;
}

}  // namespace world
