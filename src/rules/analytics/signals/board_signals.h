#pragma once

namespace board {
class ITileInfo;
}

namespace analytics {

// The dice lie still, and the token is about to walk.
struct DiceRollSignal {
    int AmountRolled;
    const board::ITileInfo& DestinationTileInfo;
    bool IsDouble;
};

}  // namespace analytics
