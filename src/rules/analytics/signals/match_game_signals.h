#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/ref.h"

namespace account {
class GameAccount;
class IEventProgressTracker;
class WinStreakService;
}  // namespace account

namespace events {
class GameBrisaEventService;
}

namespace match3 {
class IMatchGameSession;
class LevelData;
}  // namespace match3

namespace match_scene {
class MatchGameObserver;
struct LevelParameters;
}  // namespace match_scene

namespace profiling {
class HitchTracker;
class PerformanceTrackingService;
}  // namespace profiling

namespace analytics {

// The player has made the first move of a level.
struct LevelStartSignal {
    int LevelId = 0;
    std::string LevelVersion;
};

// How a beginner gets on, every few moves.
struct FTUEM3Signal {
    const match3::LevelData& LevelData;
    int MovesMade = 0;
    match3::IMatchGameSession& MatchGameSession;
    std::string StepName;  // the tutorial's step that was done last
    int TimeTaken = 0;     // whole seconds since the match's last signal
    int LevelIndex = 0;
};

struct LevelAccountMode {
    static constexpr const char* MainProgression = "main_progression";
    static constexpr const char* EndOfContent = "eoc_league";
};

// A level has ended. The signal holds all that is needed for the report on it.
struct LevelAccountSignal {
    const match_scene::LevelParameters& LevelParameters;
    const match3::LevelData& LevelData;
    const match_scene::MatchGameObserver& MatchGameObserver;
    match3::IMatchGameSession& MatchGameSession;
    account::WinStreakService& WinStreakService;
    account::GameAccount& GameAccount;
    events::GameBrisaEventService& EventService;
    const account::IEventProgressTracker& EventProgressTracker;
    std::string LevelAccountMode;
    const profiling::PerformanceTrackingService& PerformanceTrackingService;
    engine::Maybe<const profiling::HitchTracker> HitchTracker;
};

enum class GameplayType { Match3, PromotionalPlay };

// A level or a scratch card is ready to be played.
struct GameReadySignal {
    analytics::GameplayType GameplayType{};
};

// A level or a scratch card has been played.
struct PlaySignal {
    analytics::GameplayType GameplayType{};
    std::string Outcome;
    std::string MinigameType;  // empty for a level
    int GameCost = 0;          // in tickets
    std::vector<std::pair<std::string, std::string>> AdditionalData;
};

}  // namespace analytics
