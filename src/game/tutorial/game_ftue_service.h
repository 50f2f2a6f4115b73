#pragma once

#include <string>

#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"

namespace tutorial {

// Steps that belong together.
struct GameFTUEBlockInstance {
    int GlobalStepBaseIndex = 0;  // of its first step among all steps
};

// One thing that the player is shown or told to do.
struct GameFTUEStepInstance {
    std::string GetStructuredName() const { return StructuredName; }

    std::string StructuredName;
    GameFTUEBlockInstance ParentBlock;
    int StepIndex = 0;  // within its block
    engine::TimeSpan TimeTaken;
};

// Leads new players through the game. So far it only tells of the steps that they have done.
class GameFTUEService : public framework::IService {
public:
    engine::Listeners<const GameFTUEStepInstance&, int> OnStepCompletedEvent;  // with the level
};

}  // namespace tutorial
