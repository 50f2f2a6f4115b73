#include "game/rewards/ceremonies/reward_pouch_tap.h"

#include <string>

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "game/world/board/tile_attachments.h"
#include "kit/framework/flow/scene_view_providers.h"

namespace rewards {

namespace {

const engine::Registered<FMRewardPouchTap> s_rewardPouchTap;

class FVRewardPouchTap : public world::FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    std::string DismissAnimName() const override { return "HideTooltip"; }
};

}  // namespace

void FMRewardPouchTap::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Tooltip", m_tooltip)("TooltipPositionOffset", TooltipPositionOffset);
    f("ToolTipShowDelay", ToolTipShowDelay)("CameraDistanceThreshold", CameraDistanceThreshold);
}

std::unique_ptr<framework::FlowView> FMRewardPouchTap::CreateFlowView() { return std::make_unique<FVRewardPouchTap>(*this); }

void FMRewardPouchTap::OnEnabled() { m_tooltip->SetActive(false); }

void FMRewardPouchTap::ShowTooltipAt(glm::vec2 screenPosition) {
    const engine::Canvas& canvas = *Object().FindInParents<engine::Canvas>();
    m_tooltip->SetPosition(canvas.ScreenToWorld(screenPosition + glm::vec2(TooltipPositionOffset) * canvas.ScaleFactor()));
    if (m_tooltip->IsActive()) return;
    m_tooltip->SetActive(true);
    GetAnimationFSMMono()->GoToState("ShowTooltip");
}

FSRewardPouchTap::FSRewardPouchTap(world::WorldSceneServices& services, world::RewardPackTileAttachmentMono& attachment)
    : Screen(services), m_attachmentMono(attachment), m_popup(services.stage->Find<FMRewardPouchTap>().Get()) {}

void FSRewardPouchTap::StateFirstEntry_Active() { m_explanation = Explain(); }

void FSRewardPouchTap::StateUpdate_Active() {
    if (m_explanation.Step()) {
        FSWorldBase::StateUpdate_Active();
    } else {
        Stack()->Pop();
    }
}

world::FSWorldBase::ProcessResult FSRewardPouchTap::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    if (m_secondsLeft) m_secondsLeft = 0;
    return ProcessResult::OK_ActionedExclusive;
}

engine::Routine FSRewardPouchTap::Explain() {
    const engine::FrameTime& time = m_services.stage->GetEngine().Time();
    const world::WorldCamera& camera = m_services.cameraService->WorldCamera();
    const world::TweenSpecification& flight = m_attachmentMono->TweenSpecification;
    const glm::vec3 way =
        camera.CurrentPosition - camera.GetTargetPositionFromFocusPosition(m_attachmentMono->FocusTransform().Position(),
                                                                           flight.Distance.value_or(camera.CurrentDistance));
    if (glm::dot(way, way) > m_popup->CameraDistanceThreshold) {
        FlyToPouch();
        for (float seconds = 0; seconds < m_popup->ToolTipShowDelay || !m_cameraTweenModule.Completed(); seconds += time.Delta()) {
            if (seconds >= m_popup->ToolTipShowDelay) ShowTooltip();
            co_yield engine::k_nextFrame;
        }
        m_services.cameraService->ControlArbitrator().RemoveContestant(m_tweenContestant);
    }

    for (m_secondsLeft = k_secondsShown; *m_secondsLeft > 0; *m_secondsLeft -= time.Delta()) {
        ShowTooltip();
        co_yield engine::k_nextFrame;
    }
}

void FSRewardPouchTap::FlyToPouch() {
    world::TweenSpecification flight = m_attachmentMono->TweenSpecification;
    flight.FocusPosition =
        m_attachmentMono->FocusTransform().Position() + m_attachmentMono->Object().Forward() + m_attachmentMono->FocusPositionOffset;
    m_cameraTweenModule.SetTween(flight);
    m_services.cameraService->ControlArbitrator().AddContestant(m_tweenContestant);
}

void FSRewardPouchTap::ShowTooltip() {
    m_popup->ShowTooltipAt(
        glm::vec2(m_services.cameraService->CameraComponent().WorldToScreen(m_attachmentMono->FocusTransform().Position())));
}

}  // namespace rewards
