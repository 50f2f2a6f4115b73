#pragma once

#include <string>

namespace tutorial {
class GameFTUEStepInstance;
}

namespace analytics {

// A step of the tutorial that the player has done.
struct FTUEStepAnalyticData {
    std::string StepName;
    int StepNumber = 0;  // among all steps
    int TimeTaken = 0;   // whole seconds

    static FTUEStepAnalyticData Of(const tutorial::GameFTUEStepInstance& step);
};

struct FTUESignal {
    analytics::FTUEStepAnalyticData FTUEStepAnalyticData;
    int LevelIndex = 0;
};

}  // namespace analytics
