#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace presentation {
class AnimationFSMMono;
}

namespace framework {

class FlowView;
class IFlowInput;

// The side of a flow view that stands in the scene, on the root of the view's template.
class IFlowViewMono {
public:
    virtual ~IFlowViewMono() = default;
    virtual FlowView& GetFlowView() = 0;
    virtual engine::List<IFlowInput*> GetEmbeddedInputs() const = 0;
};

// Makes its view when it is first asked for and keeps it; the inputs are those below its object.
class FlowViewMono : public engine::Component, public IFlowViewMono {
public:
    FlowViewMono();
    ~FlowViewMono() override;

    FlowView& GetFlowView() override;
    engine::List<IFlowInput*> GetEmbeddedInputs() const override;

protected:
    virtual std::unique_ptr<FlowView> CreateFlowView() = 0;

private:
    std::unique_ptr<FlowView> m_flowView;
};

// A view whose template has "Show" and "Hide" animations.
class FMAnimated : public FlowViewMono {
public:
    engine::Maybe<presentation::AnimationFSMMono> GetAnimationFSMMono() const { return m_animationFSMMono.Get(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animationFSMMono;
};

}  // namespace framework
