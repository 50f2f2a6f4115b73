#pragma once

#include <string>

namespace match_scene {

enum class LevelDifficultyEnum { Relief, Regular, Hard, SuperHard };
enum class MatchStartReason { Default, FromRetry, FromRetryWithBoost };

// What is known of a level before it is played.
struct LevelParameters {
    LevelDifficultyEnum difficulty = LevelDifficultyEnum::Regular;
    int levelIndex = 1;
    std::string levelID;
    MatchStartReason matchStartReason = MatchStartReason::Default;
};

// Knows which level comes next: of the main sequence, of an event, or one chosen for a trial.
class ILevelParameterProvider {
public:
    virtual ~ILevelParameterProvider() = default;
    virtual const LevelParameters& GetLevelParameters() = 0;
    virtual void SetMatchStartReason(MatchStartReason reason) = 0;
};

}  // namespace match_scene
