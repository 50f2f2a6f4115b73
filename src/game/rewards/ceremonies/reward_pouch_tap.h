#pragma once

#include <memory>
#include <optional>

#include "engine/base/task.h"
#include "game/framework/world_flow_bases.h"
#include "game/world/camera/camera_control_modules.h"

namespace world {
class RewardPackTileAttachmentMono;
}

namespace rewards {

class FMRewardPouchTap : public world::FMWorldBase {
public:
    glm::vec3 TooltipPositionOffset{0};    // in units of the canvas
    float ToolTipShowDelay = 0.9f;         // in seconds, while the camera flies
    float CameraDistanceThreshold = 1.5f;  // a squared distance: if the camera is as near to the pouch, it stays

    // Shows the tip at a point of the screen, in pixels.
    void ShowTooltipAt(glm::vec2 screenPosition);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
    void OnEnabled() override;

private:
    engine::Ref<engine::SceneObject> m_tooltip;
};

// Answers a tap on a pouch of the board: the camera goes there, and a few words say what it is.
class FSRewardPouchTap : public framework::Screen<world::FSWorldBase, FMRewardPouchTap> {
public:
    static constexpr float k_secondsShown = 2;

    FSRewardPouchTap(world::WorldSceneServices& services, world::RewardPackTileAttachmentMono& attachment);

protected:
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    engine::Routine Explain();
    void FlyToPouch();
    void ShowTooltip();

    const engine::Ref<world::RewardPackTileAttachmentMono> m_attachmentMono;
    const engine::Ref<FMRewardPouchTap> m_popup;
    world::WorldCameraTweenControlModule m_cameraTweenModule;
    const world::WorldCameraContestant m_tweenContestant = world::BidForCamera(m_cameraTweenModule, 10);
    engine::Routine m_explanation;
    std::optional<float> m_secondsLeft;  // how long the tip still stays, once the camera is there
};

}  // namespace rewards
