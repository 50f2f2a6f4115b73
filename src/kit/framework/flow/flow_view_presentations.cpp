/*
 * Gives the steps of a view something to show: a scene object switched on and off, animations by
 * name, or clips. The entry hook of a step changes the picture, and the step ends when a
 * completion is queued, either at once by the basic class or from an update hook when the
 * animation is over. An override that has to wait therefore must not call the basic entry hook.
 */
#include "kit/framework/flow/flow_view_presentations.h"

#include "engine/animation/clip_player.h"
#include "engine/scene/scene_object.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace framework {

FVSceneObjectBasicPresentation::FVSceneObjectBasicPresentation(engine::Maybe<engine::SceneObject> sceneObject)
    : m_sceneObject(sceneObject.Get()) {}

void FVSceneObjectBasicPresentation::SetObjectActive(bool isActive) {
    if (m_sceneObject) m_sceneObject->SetActive(isActive);
}

void FVSceneObjectBasicPresentation::StateEntry_Presenting() {
    SetObjectActive(true);
    FlowViewBasicPresentation::StateEntry_Presenting();
}

void FVSceneObjectBasicPresentation::StateEntry_Backgrounding() {
    // Switched off by default; a subclass that sets m_remainActiveInBackground keeps the object on
    // behind whatever covers it.
    SetObjectActive(m_remainActiveInBackground);
    FlowViewBasicPresentation::StateEntry_Backgrounding();
}

void FVSceneObjectBasicPresentation::StateEntry_Foregrounding() {
    SetObjectActive(true);
    // A screen that is uncovered takes taps at once. An animation named "Foregrounding" lets it come back gently meanwhile.
    const auto player = m_sceneObject && !m_remainActiveInBackground ? m_sceneObject->Find<presentation::AnimationFSMMono>() : nullptr;
    if (player) player->GoToState("Foregrounding");
    // Queues the completion without waiting for the animation started above.
    FlowViewBasicPresentation::StateEntry_Foregrounding();
}

void FVSceneObjectBasicPresentation::StateEntry_Dismissing() {
    SetObjectActive(false);
    FlowViewBasicPresentation::StateEntry_Dismissing();
}

void FVSceneObjectBasicPresentation::StateEntry_Destroying() {
    if (m_sceneObject) m_sceneObject->Destroy();
    FlowViewBasicPresentation::StateEntry_Destroying();
}

engine::List<IFlowInput*> FVSceneObjectBasicPresentation::FindEmbeddedInputs() {
    return m_sceneObject ? m_sceneObject->FindAllInChildren<IFlowInput>() : engine::List<IFlowInput*>();
}

FVAnimated::FVAnimated(FMAnimated& fmMono) : FVSceneObjectBasicPresentation(fmMono.Object()), m_fmMono(fmMono) {}

void FVAnimated::GoToAnimation(const std::string& name) {
    if (const auto player = m_fmMono->GetAnimationFSMMono()) player->GoToState(name);
}

bool FVAnimated::IsAnimating() const {
    // Tolerates a component that is gone: the answer is then false, and a step waiting for it can
    // end.
    const auto player = m_fmMono ? m_fmMono->GetAnimationFSMMono() : nullptr;
    return player && player->IsPlayingToEnd();
}

// Leaves out the base version, which would complete the step at once; StateUpdate_Presenting does
// so when the animation has ended.
void FVAnimated::StateEntry_Presenting() {
    SetObjectActive(true);
    GoToAnimation(PresentAnimName());
}

// The object stays on while the animation runs and is switched off in StateExit_Dismissing.
void FVAnimated::StateEntry_Dismissing() { GoToAnimation(DismissAnimName()); }

void FVAnimated::SetSeen(bool isSeen) {
    FVSceneObjectBasicPresentation::SetSeen(isSeen);
    const auto player = m_fmMono->GetAnimationFSMMono();
    // Starts the animation only if it isn't the current one, so one already begun isn't played
    // from the start again.
    if (isSeen && player && player->GetCurrentState() != PresentAnimName()) player->GoToState(PresentAnimName());
}

// The cast to a reference throws std::bad_cast if fm isn't also a component.
FVMonoBase::FVMonoBase(IFlowViewMono& fm) : FVSceneObjectBasicPresentation(dynamic_cast<engine::Component&>(fm).Object()), m_fm(fm) {}

engine::List<IFlowInput*> FVMonoBase::FindEmbeddedInputs() { return m_fm->GetEmbeddedInputs(); }

void FVMonoPresentDismiss::Play(std::string_view name, float crossFadeLength, Transition whenDone) {
    engine::ClipPlayer& animation = GetAnimationComponent();
    if (crossFadeLength > 0) {
        animation.CrossFade(name, crossFadeLength);
    } else {
        animation.Play(name);
    }
    m_whenDone = whenDone;
    // Checks at once, so that a skipped clip, or one that isn't playing, ends the step without
    // waiting for the next update.
    CheckAnimation();
}

void FVMonoPresentDismiss::CheckAnimation() {
    if (!m_whenDone || (GetAnimationComponent().IsPlaying() && !SkipAnimation())) return;
    // The exchange empties m_whenDone, so later updates don't queue the same completion again.
    QueueTransition(*std::exchange(m_whenDone, std::nullopt));
}

}  // namespace framework
