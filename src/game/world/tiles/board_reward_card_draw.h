#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

// Draws the pouch on a utility tile: its cards are granted, and their ceremony takes this state's place.
class FSBoardRewardCardDraw : public FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    void StateEntry_Active() override;

private:
    // Grants the cards and makes their ceremony; none when the decks give nothing.
    engine::Maybe<FlowState> TryDrawPouch();
};

}  // namespace world
