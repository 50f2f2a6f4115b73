#pragma once

#include "game/world/world_flow_bases.h"

namespace world {

// The board's scene waits for the player. This state lies below all others.
class FSWaitForWorldSceneInput : public FSWorldBase {
public:
    static constexpr const char* k_levelEntryMessage = "LevelEntryButtonPressed";
    static constexpr const char* k_addLivesMessage = "AddLivesButtonPressed";

    explicit FSWaitForWorldSceneInput(WorldSceneServices& services);

protected:
    void StateFirstEntry_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

// Its buttons stand in the HUD.
class FMWaitForWorldSceneInput : public framework::FlowViewMono {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// On the way to the next level.
class FSGoingToLevelEntryFlow : public FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    void StateEntry_Active() override;
};

}  // namespace world
