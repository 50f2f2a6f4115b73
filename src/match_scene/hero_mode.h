#pragma once

#include "framework/flow/flow_message.h"
#include "match_scene/session_modes.h"

namespace framework {
class FlowService;
}

namespace match_scene {

// There is no finale for the moves that are left, or the player doesn't want it: the won popup is next.
class HeroModeSkipMessage : public framework::StringFlowMessage {
public:
    HeroModeSkipMessage() : StringFlowMessage("HeroModeSkipMessage") {}
};

// The objectives are reached, and no more touches count.
class MatchGameHeroModeBoostPlacementMode : public ZELKMatchGameSessionModeBase {
public:
    explicit MatchGameHeroModeBoostPlacementMode(framework::FlowService& flowService)
        : ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum::HeroModeSpecialPlacement), m_flowService(flowService) {}
    void Update() override;

private:
    framework::FlowService& m_flowService;
};

}  // namespace match_scene
