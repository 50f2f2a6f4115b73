#pragma once

#include "app/bootstrap/startup/startup_scene_services.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"

namespace bootstrap {

// One link of the start's chain. It gives its place to the next one, once; the chain never goes back.
class FSStartupStep : public framework::FSCommonServicedBase<StartupSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;

protected:
    // Called in the frame in which the step becomes active, and in each that follows until it has moved on.
    virtual void Step() {}

    template <class Next, class... Args>
    void SwapTo(Args&&... args) {
        SwapTo(NewState<Next>(std::forward<Args>(args)...));
    }
    void SwapTo(framework::FlowState& next) { m_hasMovedOn = Stack()->Swap(next).Accepted(); }

    void StateEntry_Active() override {
        FSCommonServicedBase::StateEntry_Active();
        if (!m_hasMovedOn) Step();
    }
    void StateUpdate_Active() override {
        if (!m_hasMovedOn) FSCommonServicedBase::StateUpdate_Active();
        if (!m_hasMovedOn) Step();
    }

private:
    bool m_hasMovedOn = false;
};

// A step that shows a popup which nobody asked for.
class FSStartupPopup : public FSStartupStep {
public:
    using FSStartupStep::FSStartupStep;

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }
};

}  // namespace bootstrap
