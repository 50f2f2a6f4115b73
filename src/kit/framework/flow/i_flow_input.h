#pragma once

#include <string>

#include "engine/base/ref.h"

namespace framework {

class FlowView;

// Whether the player can use an input. Of the view's state and the input's own, the stricter one counts.
enum class FlowInputState { Interactive, Unresponsive, Grey };

// A button, toggle or key within a view. The view tells it when it may be used, and carries its messages to the state.
class IFlowInput {
public:
    virtual ~IFlowInput() = default;

    virtual std::string Name() const = 0;
    virtual FlowInputState ParentState() const = 0;
    virtual FlowInputState LocalState() const = 0;
    virtual FlowInputState EffectiveState() const = 0;
    virtual engine::Maybe<FlowView> ParentView() const = 0;
    virtual void SetParentView(engine::Maybe<FlowView> view) = 0;

    // Connects the input with its widget. Called when a view takes it in and when its object starts; the first call counts.
    virtual void Integrate() = 0;
    virtual void SetParentState(FlowInputState state) = 0;
    virtual void SetLocalState(FlowInputState state) = 0;
    virtual std::string AsString() const = 0;
};

}  // namespace framework
