#pragma once

#include <string>

namespace tutorial {
class GameFTUEStepInstance;
}

namespace analytics {

// A step of the tutorial that the player has done.
struct FTUEStepAnalyticData {
    std::string StepName;
    int StepNumber = 0;  // the step's index among all steps of its course
    int TimeTaken = 0;   // whole seconds

    static FTUEStepAnalyticData Of(const tutorial::GameFTUEStepInstance& step);
};

struct FTUESignal {
    analytics::FTUEStepAnalyticData FTUEStepAnalyticData;
    int LevelIndex = 0;
};

}  // namespace analytics
