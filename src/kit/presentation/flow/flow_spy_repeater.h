/*
 * Passes what a flow spy is told on to three lists of listeners, one for each kind of news. Each
 * callback hands over its arguments unchanged and keeps nothing, so whoever starts to listen late
 * hears only what comes after.
 */
#pragma once

#include "kit/framework/flow/flow_spy.h"

namespace presentation {

// Lets any service hear what happens on the present scene's flow stack.
class FlowSpyRepeater : public framework::FlowSpyBase, public framework::IService {
public:
    // The top is a Maybe, so a listener has to cope with there being none.
    engine::Listeners<engine::Maybe<framework::FlowState>> FlowStackTopStateChangedEvent;
    engine::Listeners<framework::FlowState&, framework::FlowStateFSMStateEnum> FlowStateFSMChangedEvent;
    // Message and state come by reference, so a listener must not assume that they outlive the
    // call.
    engine::Listeners<const framework::IFlowMessage&, framework::FlowState&, framework::IFlowMessage::ProcessResult>
        FlowMessageProcessedEvent;

    void OnFlowStackTopStateChanged(engine::Maybe<framework::FlowState> top) override {
        FlowStackTopStateChangedEvent.RaiseEach("FlowSpyRepeater", top);
    }
    void OnFlowStateFSMStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum newState) override {
        FlowStateFSMChangedEvent.RaiseEach("FlowSpyRepeater", state, newState);
    }
    void OnFlowMessageProcessed(const framework::IFlowMessage& message, framework::FlowState& state,
                                framework::IFlowMessage::ProcessResult result) override {
        FlowMessageProcessedEvent.RaiseEach("FlowSpyRepeater", message, state, result);
    }
};

}  // namespace presentation
