#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

// Stands behind the level button: it makes way for the next level's popup, or for the news that there is none.
class FSGoingToLevelEntryFlow : public FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    void StateEntry_Active() override;

private:
    FlowState& Destination();
};

}  // namespace world
