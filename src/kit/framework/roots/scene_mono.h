#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/framework/roots/base_mono.h"

namespace framework {

class FlowService;
class FlowStack;

// A scene's root: owns the scene's services, its flow stack and everything that lives as long as the scene. There is one at
// a time, and it needs the app's root.
class SceneMono : public BaseMono {
public:
    static constexpr int k_orderNumber = -1005;

    static engine::Maybe<SceneMono> Instance() { return s_instance.Get(); }
    // Raised with the new scene's root, or none when the old one has gone.
    static engine::Listeners<engine::Maybe<SceneMono>> SceneMonoChangedEvent;

    int OrderNumber() const override { return k_orderNumber; }
    FlowStack& GetFlowStack();

protected:
    // Makes the services. The scene's flow is the first of them, and the app's flow spies follow it.
    void Create() override;
    void OnCreated() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    static engine::Ref<SceneMono> s_instance;

    engine::Maybe<FlowService> m_flowService;
};

}  // namespace framework
