#pragma once

#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/services/service.h"

namespace framework {

// Owns a flow stack and steps it with the other services of its manager.
class FlowService : public engine::Living, public IService, public IUpdateSubscriber {
public:
    FlowStack& Stack() { return m_stack; }
    void Update() override { m_stack.Update(); }

private:
    FlowStack m_stack;
};

// Follows one flow service at a time.
class FlowServiceListenerBase : public engine::Living {
public:
    // Follows this service, and leaves the one before first.
    void RegisterWithFlowService(engine::Maybe<FlowService> flowService);
    // Leaves this service; does nothing when the listener has gone on to another one.
    void DeregisterFromFlowService(engine::Maybe<FlowService> flowService);

protected:
    virtual void OnRegisteredWithFlowService(FlowService& flowService) = 0;
    virtual void OnDeregisteringFromFlowService(FlowService& flowService) = 0;

    engine::Ref<FlowService> m_flowService;
};

}  // namespace framework
