#pragma once

#include <functional>

#include "game/framework/common_scene_services.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"

namespace presentation {

// The popup's component in the scene.
class FMNoInternetConnectionPopup : public framework::FMAnimated {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<framework::FVAnimated>(*this); }
};

// Tells the player that there is no connection. Both of its buttons close it; what happens then is up to whoever opened it.
class FSNoInternetConnectionPopup
    : public framework::Screen<framework::FSCommonServicedBase<framework::CommonSceneServices>, FMNoInternetConnectionPopup> {
public:
    explicit FSNoInternetConnectionPopup(framework::CommonSceneServices& services, std::function<void()> onPopupClosed = {})
        : Screen(services), m_onPopupClosedDelegate(std::move(onPopupClosed)) {}

protected:
    bool SendAnalytics() const override { return true; }
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    const std::function<void()> m_onPopupClosedDelegate;
};

}  // namespace presentation
