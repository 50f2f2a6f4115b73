#pragma once

#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/scenes/serviced_states.h"

namespace framework {

// A kind of view that gets the services of its state's scene, before it is initialised.
template <class Presentation, class SceneServicesType>
class ServicedView : public Presentation, public IFVServicedBase<SceneServicesType> {
public:
    using Presentation::Presentation;

    void SetServices(SceneServicesType& services) override {
        m_services = services;
        OnServicesAvailable();
    }

protected:
    virtual void OnServicesAvailable() {}

    engine::Maybe<SceneServicesType> m_services;
};

template <class SceneServicesType>
using FVServicedBase = ServicedView<FlowViewBasicPresentation, SceneServicesType>;
template <class SceneServicesType>
using FVAnimatedServicedBase = ServicedView<FVAnimated, SceneServicesType>;

}  // namespace framework
