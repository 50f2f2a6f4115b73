#pragma once

#include "engine/app/frame_time.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/services/service.h"

namespace framework {

// Gives the backend-facing services their turn among the app's.
class GameBrisaServiceRunner : public IService, public IUpdateSubscriber {
public:
    explicit GameBrisaServiceRunner(const engine::FrameTime& time) : m_time(time) {}
    void Update() override { foundation::ServiceManager::Update(m_time.Delta()); }

private:
    const engine::FrameTime& m_time;
};

}  // namespace framework
