#pragma once

#include "app/bootstrap/startup/fs_startup_step.h"
#include "kit/foundation/sequences/task_sequence.h"

namespace bootstrap {

// Readies the backend client with what the device knows, and sets the online connect and the downloads going. It waits for the
// backend only to ask it the time, a few seconds at the most. A step that fails stops nothing.
class FSIntegrateBrisa : public FSStartupStep {
public:
    using FSStartupStep::FSStartupStep;

protected:
    void StateFirstEntry_Active() override;
    void Step() override;

private:
    engine::Task<> ConnectOffline();

    foundation::tasks::Sequence m_loadSequence{"brisa-init-sequence", foundation::StepExecutionMode::Blocking};
};

}  // namespace bootstrap
