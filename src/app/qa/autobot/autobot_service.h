#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "kit/foundation/service_manager.h"

namespace engine {
class Fields;
}

namespace qa {

enum class AutobotGameplayMode { BestMove, Skip, MonteCarlo, Balancing };

// How one attempt at a level ended.
struct AutobotLevelAttempt {
    int levelID = 0;
    int movesUsed = 0;
    int movesRemaining = 0;
    bool passed = false;
    int score = 0;
    std::string filename;

    void Describe(engine::Fields& f);
};

// What a game tells the bot about itself, and how the bot acts in it. Each action is one step.
struct ClientActionMap {
    std::string id;
    std::string description;
    std::function<void(int)> setLevel;  // sets the level that is played next
    std::function<void()> tryProgressToGameplay;
    std::function<int()> getCurrentLevel;
    engine::OrderedMap<AutobotGameplayMode, std::function<void()>> modeToActionMap;
    std::function<bool()> inGameplay;
    std::function<bool()> inBootflow;
    std::function<void()> tryResolvebootflow;
    std::function<std::string()> getCurrentMoveDescriptor;                      // may be absent
    std::function<std::optional<AutobotLevelAttempt>()> captureLevelAttempt{};  // may be absent
    // Whether the open level's result is still to come, which may move the player on: a level that the service chose before that
    // would be passed over. May be absent.
    std::function<bool()> isResultDue{};
    bool canUpdateLevels = false;  // whether the service chooses the level
};

// What a tester has chosen.
struct AutoBotSettings {
    AutobotGameplayMode mode = AutobotGameplayMode::BestMove;
    int selectedActionMap = 0;
    int setIterations = 0;  // how often the levels are repeated after the first time
    int iterationStartLevel = 0;
    int iterationEndLevel = 0;
    bool shouldLog = true;
    float delayInSecondsBetweenActions = 0;
    bool minimiseTimings = false;
    engine::List<std::shared_ptr<const ClientActionMap>> actionMap;

    const ClientActionMap& GetSelectedMap() const { return *actionMap[static_cast<std::size_t>(selectedActionMap)]; }
};

// Collects the attempts of a run and writes them into the log at its end.
class AutobotBalanceReporter {
public:
    void Reset() { m_attempts.clear(); }
    void AddReport(AutobotLevelAttempt attempt) { m_attempts.Add(std::move(attempt)); }
    void FlushReports() const;

private:
    engine::List<AutobotLevelAttempt> m_attempts;
};

// Plays a range of levels over and over, for testers: at most one action a frame. It knows no game; an action map does.
class AutobotService : public foundation::IService {
public:
    explicit AutobotService(std::function<int()> getlevelMax) : getlevelMax(std::move(getlevelMax)) {}

    void AddClientActionMap(std::shared_ptr<const ClientActionMap> map);
    AutoBotSettings& Settings() { return m_settings; }
    const std::function<int()> getlevelMax;  // the number of levels

    void Start();
    void Stop();
    bool Enabled() const { return m_enabled; }
    void HandleUpdate(float dt) override;

    // Called by games that balance their levels: they tell when one begins and ends.
    void OnGameplayStarted();
    void OnGameplayEnded(bool didWin);
    void ForceIterationForCurrentLevelToMax() { m_iteration = m_settings.setIterations; }
    void StoreBalanceReport(AutobotLevelAttempt attempt) { m_autobotBalanceReporter.AddReport(std::move(attempt)); }
    void AddOnBalancingCompleteAction(std::function<void()> action) { m_onBalancingComplete = std::move(action); }

    std::string GetLevelProgressString() const;
    std::string GetIterationProgressString() const;
    std::string GetCurrentMoveString() const;
    void Log(const std::string& text) const;

private:
    void MoveTowardsGameplay(const ClientActionMap& map);
    void ChooseLevel(const ClientActionMap& map);

    AutoBotSettings m_settings;
    bool m_enabled = false;
    float m_timeSinceLastAction = 0;
    int m_iteration = 0;
    int m_currentLevel = 0;
    bool m_initialLevelSet = false;
    AutobotBalanceReporter m_autobotBalanceReporter;
    std::function<void()> m_onBalancingComplete;
};

}  // namespace qa
