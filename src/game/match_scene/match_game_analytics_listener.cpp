#include "game/match_scene/match_game_analytics_listener.h"

#include "engine/app/device_clock.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/match_scene/match_game_session_service.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "game/tutorial/game_ftue_service.h"
#include "kit/framework/signals/signal_service.h"
#include "match3/core/levels/level_data.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/analytics/signals/match_game_signals.h"

namespace match_scene {

static const engine::Registered<MatchGameAnalyticsSettings> s_matchGameAnalyticsSettings;

void MatchGameAnalyticsSettings::Describe(engine::Fields& f) {
    f("MovesGap", MovesGap)("MaximumMoveAnalyticLevel", MaximumMoveAnalyticLevel);
}

MatchGameAnalyticsListener::MatchGameAnalyticsListener(std::shared_ptr<const MatchGameAnalyticsSettings> settings, const Services& services,
                                                       std::string levelAccountMode)
    : m_matchGameAnalyticsSettings(std::move(settings)), m_services(services), m_levelAccountMode(std::move(levelAccountMode)) {
    m_services.gameFTUEService.OnStepCompletedEvent.Add(this, &MatchGameAnalyticsListener::OnStepCompleted);
    m_services.matchGameManagerService.OnMatchResultEvent.Add(this, &MatchGameAnalyticsListener::OnMatchResult);
    m_services.matchGameSession.Adapter().OnMovesChanged.Add(this, &MatchGameAnalyticsListener::OnMovesChanged);
}

void MatchGameAnalyticsListener::OnStepCompleted(const tutorial::GameFTUEStepInstance& step, int) {
    m_lastFTUEStepAnalyticData = analytics::FTUEStepAnalyticData::Of(step);
}

void MatchGameAnalyticsListener::OnMovesChanged(int movesLeft) {
    const int movesBefore = std::exchange(m_movesLeft, movesLeft);
    const match3::LevelData& level = m_services.matchGameSession.Adapter().LevelData();
    const int levelIndex = m_services.matchGameSession.LevelParameters().levelIndex;
    if (!m_hasMadeFirstMoveFlag) {
        if (movesLeft == level.numMoves) return;  // the number of moves at the start, and no move yet
        m_hasMadeFirstMoveFlag = true;
        FireAnalyticsEvent(analytics::LevelStartSignal{levelIndex, level.UID()});
        return;
    }
    if (movesLeft > movesBefore) return;  // the player has got more moves, and made none
    match3::IMatchGameSession& session = m_services.matchGameSession.Session();
    const int movesMade = level.numMoves - session.Moves();
    const MatchGameAnalyticsSettings& settings = *m_matchGameAnalyticsSettings;
    const bool isFollowed =
        m_levelAccountMode == analytics::LevelAccountMode::MainProgression && levelIndex <= settings.MaximumMoveAnalyticLevel;
    if (!isFollowed || settings.MovesGap <= 0 || movesMade % settings.MovesGap != 0) return;
    FireAnalyticsEvent(
        analytics::FTUEM3Signal{level, movesMade, session, m_lastFTUEStepAnalyticData.StepName, WholeSecondsSinceLastSignal(), levelIndex});
}

void MatchGameAnalyticsListener::OnMatchResult(const MatchResultData& result) {
    // The finale uses up the moves that are left; those don't count as moves of the player.
    m_services.matchGameSession.Adapter().OnMovesChanged.Remove(this, &MatchGameAnalyticsListener::OnMovesChanged);
    const MatchGameSessionService& service = m_services.matchGameSession;
    FireAnalyticsEvent(analytics::LevelAccountSignal{
        service.LevelParameters(), service.Adapter().LevelData(), m_services.matchGameObserver, service.Session(),
        m_services.winStreakService, m_services.gameAccountService.Account(), m_services.eventService, m_services.eventProgressTracker,
        m_levelAccountMode, m_services.performanceTrackingService, m_services.hitchTrackingService.CurrentMatchTracker()});
    FireAnalyticsEvent(analytics::PlaySignal{analytics::GameplayType::Match3, engine::EnumName(result.outcome)});
}

int MatchGameAnalyticsListener::WholeSecondsSinceLastSignal() const {
    return static_cast<int>(engine::TimeSpan{m_services.clock.MonotonicTicks() - m_ticksAtLastSignal}.TotalSeconds());
}

template <class T>
void MatchGameAnalyticsListener::FireAnalyticsEvent(const T& signal) {
    m_ticksAtLastSignal = m_services.clock.MonotonicTicks();
    m_services.signalProvider.Fire(signal);
}

}  // namespace match_scene
