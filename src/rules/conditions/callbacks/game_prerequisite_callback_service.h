#pragma once

#include "kit/framework/services/service.h"
#include "rules/conditions/callbacks/prerequisite_callback_generator.h"

namespace framework {
class GameMessageService;
}

namespace presentation {
class FlowSpyRepeater;
}

namespace conditions {

// Tells those who follow a condition when to look at it again. What no event of the game stands for is looked at every frame.
class GamePrerequisiteCallbackService : public framework::PrerequisiteCallbackServiceBase,
                                        public framework::IService,
                                        public framework::IUpdateSubscriber {
public:
    GamePrerequisiteCallbackService(presentation::FlowSpyRepeater& flowSpyRepeater, TapToContinueCallbackGenerator& tapToContinue,
                                    framework::GameMessageService& gameMessageService);

    void Update() override { m_updateCallbacks.Invoke(); }

private:
    PrerequisiteCallbackGenerator m_updateCallbacks;
};

}  // namespace conditions
