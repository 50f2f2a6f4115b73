#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "kit/framework/flow/flow_view.h"

namespace engine {
class ClipPlayer;
class SceneObject;
}  // namespace engine

namespace framework {

class FMAnimated;
class IFlowViewMono;

// A view without a picture of its own: every step is done at once, and its inputs work while it is interactive.
class FlowViewBasicPresentation : public FlowView {
protected:
    void StateEntry_Initializing() override { QueueTransition(Transition::CompleteInitialization); }
    void StateEntry_Presenting() override { QueueTransition(Transition::CompletePresentation); }
    void StateEntry_Interactive() override { SetInputState(FlowInputState::Interactive); }
    void StateExit_Interactive() override { SetInputState(FlowInputState::Unresponsive); }
    void StateEntry_Backgrounding() override { QueueTransition(Transition::CompleteBackgrounding); }
    void StateEntry_Foregrounding() override { QueueTransition(Transition::CompleteForegrounding); }
    void StateEntry_Dismissing() override { QueueTransition(Transition::CompleteDismissal); }
    void StateEntry_Destroying() override { QueueTransition(Transition::CompleteDestruction); }
};

// Switches a scene object on while the view is to be seen, and uses the inputs below it.
class FVSceneObjectBasicPresentation : public FlowViewBasicPresentation {
public:
    explicit FVSceneObjectBasicPresentation(engine::Maybe<engine::SceneObject> sceneObject);

protected:
    void StateEntry_Presenting() override;
    void StateEntry_Backgrounding() override;
    void StateEntry_Foregrounding() override;
    void StateEntry_Dismissing() override;
    void StateEntry_Destroying() override;
    void SetSeen(bool isSeen) override { SetObjectActive(isSeen); }
    engine::List<IFlowInput*> FindEmbeddedInputs() override;

    void SetObjectActive(bool isActive);

    const engine::Ref<engine::SceneObject> m_sceneObject;
    bool m_remainActiveInBackground = false;
};

// Shows and hides the object by the animations of its component. The object is switched off when it has been hidden. When a
// subclass starts an animation for another step, in place of what the base does there, the step ends with that animation.
class FVAnimated : public FVSceneObjectBasicPresentation {
public:
    explicit FVAnimated(FMAnimated& fmMono);

protected:
    virtual std::string PresentAnimName() const { return "Show"; }
    virtual std::string DismissAnimName() const { return "Hide"; }

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override { EndStepWithAnimation(Transition::CompletePresentation); }
    void StateUpdate_Backgrounding() override { EndStepWithAnimation(Transition::CompleteBackgrounding); }
    void StateUpdate_Foregrounding() override { EndStepWithAnimation(Transition::CompleteForegrounding); }
    void StateEntry_Dismissing() override;
    void StateUpdate_Dismissing() override { EndStepWithAnimation(Transition::CompleteDismissal); }
    void StateExit_Dismissing() override { SetObjectActive(false); }
    void SetSeen(bool isSeen) override;

    void GoToAnimation(const std::string& name);
    // Whether an animation runs that somebody should wait for: false without animations, and for one that never ends.
    bool IsAnimating() const;

    const engine::Ref<FMAnimated> m_fmMono;

private:
    void EndStepWithAnimation(Transition completion) {
        if (!IsAnimating()) QueueTransition(completion);
    }
};

// Switches the component's object on while the view is to be seen; the component knows the inputs.
class FVMonoBase : public FVSceneObjectBasicPresentation {
public:
    explicit FVMonoBase(IFlowViewMono& fm);

protected:
    engine::List<IFlowInput*> FindEmbeddedInputs() override;

    const engine::Ref<IFlowViewMono> m_fm;
};

// Plays clips for its steps: a subclass starts one when it enters a step, which is done when the clip has ended.
class FVMonoPresentDismiss : public FVMonoBase {
public:
    using FVMonoBase::FVMonoBase;

protected:
    virtual engine::ClipPlayer& GetAnimationComponent() = 0;
    virtual bool SkipAnimation() const { return false; }

    // Starts the clip of a step, blended in over so many seconds, if any.
    void PresentAnimation(std::string_view name, float crossFadeLength = 0) {
        Play(name, crossFadeLength, Transition::CompletePresentation);
    }
    void BackgroundAnimation(std::string_view name, float crossFadeLength = 0) {
        Play(name, crossFadeLength, Transition::CompleteBackgrounding);
    }
    void ForegroundAnimation(std::string_view name, float crossFadeLength = 0) {
        Play(name, crossFadeLength, Transition::CompleteForegrounding);
    }
    void DismissAnimation(std::string_view name, float crossFadeLength = 0) { Play(name, crossFadeLength, Transition::CompleteDismissal); }

    void StateUpdate_Presenting() override { CheckAnimation(); }
    void StateUpdate_Backgrounding() override { CheckAnimation(); }
    void StateUpdate_Foregrounding() override { CheckAnimation(); }
    void StateUpdate_Dismissing() override { CheckAnimation(); }

private:
    void Play(std::string_view name, float crossFadeLength, Transition whenDone);
    void CheckAnimation();

    std::optional<Transition> m_whenDone;
};

}  // namespace framework
