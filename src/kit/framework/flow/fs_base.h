#pragma once

#include "kit/framework/flow/flow_state.h"
#include "kit/framework/flow/flow_view.h"
#include "kit/framework/flow/flow_view_provider.h"

namespace framework {

// The base of every working flow state. It completes each step of the life cycle, gets a view from its provider or uses the
// one that a subclass sets, moves the view along with itself, and processes its messages while it is active. Without a view
// it passes through every step at once.
//
// A view that refuses a step, or is destroyed in the middle of one, does not hold the state up: the step counts as done.
class FSBase : public FlowState {
protected:
    void StateEntry_Initializing() override;
    void StateUpdate_Initializing() override { TryCompleteInitialization(); }
    void StateEntry_Attaching() override { MoveView(&FlowView::TryPresent, Transition::CompleteAttachment); }
    void StateUpdate_Attaching() override { GoOnWithoutView(); }
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Backgrounding() override { MoveView(&FlowView::TryBackground, Transition::CompleteBackgrounding); }
    void StateUpdate_Backgrounding() override { GoOnWithoutView(); }
    void StateEntry_Foregrounding() override { MoveView(&FlowView::TryForeground, Transition::CompleteForegrounding); }
    void StateUpdate_Foregrounding() override { GoOnWithoutView(); }
    void TransitionAction_Deactivate() override;
    void StateEntry_Detaching() override { MoveView(&FlowView::TryDismiss, Transition::CompleteDetachment); }
    void StateUpdate_Detaching() override { GoOnWithoutView(); }

    // Whether the state is ready, asked once a frame. False holds it in Initializing, for example until its view is there.
    virtual bool CanCompleteInitialization() const { return true; }
    bool TryCompleteInitialization();

    // Called when the view is known: set by the subclass, or handed over by the provider.
    virtual void OnViewProvided();
    void RequestViewFromProvider();

    // The state's view as a ViewType; none when it is of another class.
    template <class ViewType>
    engine::Maybe<ViewType> ViewAs() const {
        return dynamic_cast<ViewType*>(m_view.Get());
    }

private:
    void OnViewProviderResult(const FlowViewProviderRequestStatus& status);
    void OnViewInitializationResult(const FlowView::RequestStatus& status);

    // Asks the view for its step, and queues the state's own transition when that is done.
    void MoveView(FlowView::RequestStatus (FlowView::*step)(const FlowView::ResultDelegate&), Transition whenDone);
    void OnViewStepResult(const FlowView::RequestStatus& status);
    void GoOnWithoutView();

    std::optional<Transition> m_awaitsView;
};

}  // namespace framework
