#include "game/world/flow/conflict_entry.h"

#include "game/conflicts/concurrent_play_conflict.h"
#include "game/framework/world_flow_bases.h"

namespace world {

framework::FlowState& NewConcurrentPlayConflictFlow(WorldSceneServices& services) {
    using Contestant = presentation::SharedUIPortableContestant<framework::WorldHUDTypes>;
    const conflicts::ConflictFlow flow{.contestant = std::make_shared<Contestant>(*services.sharedUIService, HideWorldHUD(2))};
    flow.contestant->PresentBids();
    return services.life->New<conflicts::FSAwaitConcurrentPlayConflictResolutionSync>(services, flow);
}

}  // namespace world
