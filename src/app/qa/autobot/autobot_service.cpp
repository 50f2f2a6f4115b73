/*
 * Runs the bot's loop: HandleUpdate waits out the delay, asks the selected action map where the
 * game stands, and then takes a boot step, a playing action or a step towards gameplay.
 * ChooseLevel sets the first level of a run in either case; after that it repeats the range by
 * watching the game's own level, while in Balancing mode OnGameplayEnded counts the attempts and
 * moves on. Both ways end in Stop. A map must be added and selected before the bot is started,
 * since the steps go through it.
 */
#include "app/qa/autobot/autobot_service.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace qa {

using engine::LogLevel;

void AutobotLevelAttempt::Describe(engine::Fields& f) {
    f("levelID", levelID)("movesUsed", movesUsed)("movesRemaining", movesRemaining)("passed", passed);
    f("score", score)("filename", filename);
}

// Writes straight to the log, so the reports appear even when shouldLog is off. The attempts are
// kept afterwards, until Start resets them.
void AutobotBalanceReporter::FlushReports() const {
    if (m_attempts.empty()) return engine::WriteLog(LogLevel::Error, "[AutobotBalanceReporter No Reports to flush]");
    engine::WriteLog(LogLevel::Info, foundation::Json::Serialize(m_attempts, true));
}

void AutobotService::AddClientActionMap(std::shared_ptr<const ClientActionMap> map) {
    if (!m_settings.actionMap.Contains(map)) m_settings.actionMap.Add(std::move(map));
}

void AutobotService::Start() {
    m_autobotBalanceReporter.Reset();
    m_iteration = 0;
    m_currentLevel = 0;
    m_initialLevelSet = false;
    Log("[AutoBot] Started");
    m_enabled = true;
}

void AutobotService::Stop() {
    // Cleared first, so that the completion callback already finds the bot disabled.
    m_enabled = false;
    if (m_settings.mode == AutobotGameplayMode::Balancing) {
        m_autobotBalanceReporter.FlushReports();
        if (m_onBalancingComplete) m_onBalancingComplete();
    }
    Log("[AutoBot] Ended");
}

void AutobotService::HandleUpdate(float dt) {
    if (!m_enabled) return;
    m_timeSinceLastAction += dt;
    // With a delay of 0.5 s and frames of 0.2 s, the bot acts on the third frame, at 0.6 s. The
    // surplus 0.1 s is dropped, not carried over.
    if (m_timeSinceLastAction <= m_settings.delayInSecondsBetweenActions) return;
    m_timeSinceLastAction = 0;

    const ClientActionMap& map = m_settings.GetSelectedMap();
    if (map.inBootflow()) {
        map.tryResolvebootflow();
        Log("[Autobot] Attempting to resolve Bootflow");
    } else if (map.inGameplay()) {
        // The selected mode must be one that the map lists.
        map.modeToActionMap.At(m_settings.mode)();
    } else {
        MoveTowardsGameplay(map);
    }
}

void AutobotService::MoveTowardsGameplay(const ClientActionMap& map) {
    // While a result is due the level is left as it is, but the step towards gameplay below still
    // runs, since it is what closes the popups.
    if (map.canUpdateLevels && !(map.isResultDue && map.isResultDue())) ChooseLevel(map);
    // ChooseLevel may just have stopped the bot, and then no further step may follow.
    if (!m_enabled) return;
    map.tryProgressToGameplay();
    Log("[Autobot] Attempting to move to gameplay");
}

void AutobotService::ChooseLevel(const ClientActionMap& map) {
    const int first = m_settings.iterationStartLevel;
    int level = map.getCurrentLevel();
    if (!m_initialLevelSet) {
        m_initialLevelSet = true;
        m_currentLevel = level = first;
        map.setLevel(first);
    }
    if (m_settings.mode == AutobotGameplayMode::Balancing) return;  // OnGameplayEnded goes on to the next level then
    // The game itself moves the player on, and leaving the range ends a pass. With levels 3 to 5
    // and setIterations 1, reaching level 6 sets level 3 again and m_iteration to 1; reaching 6 a
    // second time makes it 2, which is above 1, and the bot stops after two passes.
    if (level < first || level > m_settings.iterationEndLevel) {
        map.setLevel(first);
        ++m_iteration;
    }
    if (m_iteration > m_settings.setIterations) Stop();
}

void AutobotService::OnGameplayStarted() {
    if (m_enabled) Log(fmt::format("[Autobot] Gameplay started - Level {} Iteration {}", m_currentLevel, m_iteration));
}

void AutobotService::OnGameplayEnded(bool) {
    if (!m_enabled) return;
    if (m_settings.mode == AutobotGameplayMode::Balancing) {
        const ClientActionMap& map = m_settings.GetSelectedMap();
        if (auto attempt = map.captureLevelAttempt ? map.captureLevelAttempt() : std::nullopt) StoreBalanceReport(*std::move(attempt));
        // Here setIterations is the number of attempts at each level: with 3, the third attempt
        // resets the count and moves on to the next level. With 0 or 1, each level is tried once.
        // An attempt without a report counts too.
        if (++m_iteration >= m_settings.setIterations) {
            m_iteration = 0;
            ++m_currentLevel;
        }
        map.setLevel(m_currentLevel);
        if (m_currentLevel > m_settings.iterationEndLevel) return Stop();
    }
    Log(fmt::format("[Autobot] Gameplay Ended - Level {} Iteration {}", m_currentLevel, m_iteration));
}

std::string AutobotService::GetLevelProgressString() const {
    // Asks the game for its level, because m_currentLevel moves on only in Balancing mode.
    return fmt::format("Level: {}/{}", m_settings.GetSelectedMap().getCurrentLevel(), m_settings.iterationEndLevel);
}

std::string AutobotService::GetIterationProgressString() const {
    return fmt::format("Iteration: {}/{}", m_iteration, m_settings.setIterations);
}

std::string AutobotService::GetCurrentMoveString() const {
    // Without a map there is nothing to ask, so the text is empty; it is also empty if the map
    // offers no descriptor.
    if (m_settings.actionMap.empty()) return {};
    const ClientActionMap& map = m_settings.GetSelectedMap();
    return map.getCurrentMoveDescriptor ? map.getCurrentMoveDescriptor() : std::string();
}

void AutobotService::Log(const std::string& text) const {
    if (m_settings.shouldLog) engine::WriteLog(LogLevel::Info, text);
}

}  // namespace qa
