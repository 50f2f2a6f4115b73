#include "game/match_scene/match_game_observer.h"

#include "engine/app/device_clock.h"
#include "game/events/core/game_brisa_event_service.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session.h"
#include "rules/account/progress/hero_mode_service.h"

namespace match_scene {

void MatchGameEntityStatTracker::Count(const match3::IEntity& entity) { ++m_stats[entity.EntityType()]; }

void MatchEntityCreatedStatTracker::Init(match3::IMatchGameSession& session) {
    session.Grid().OnEntityAssociated.Add(this, &MatchEntityCreatedStatTracker::OnEntityAssociated);
}

void MatchEntityDestroyedStatTracker::Init(match3::IMatchGameSession& session) {
    session.Grid().OnEntityAssociated.Add(this, &MatchEntityDestroyedStatTracker::OnEntityAssociated);
}

void MatchEntityDestroyedStatTracker::OnEntityAssociated(match3::IEntity& entity) {
    entity.OnEntityDestroyedEvent.Add(this, &MatchEntityDestroyedStatTracker::OnEntityDestroyed);
}

void MatchGameObserver::StartMonitoringLevel(match3::IMatchGameSession& session) {
    m_isMonitoring = true;
    m_matchEntityDestroyedStatTracker.Clear();
    m_matchEntityDestroyedStatTracker.Init(session);
    m_matchEntityCreatedStatTracker.Clear();
    m_matchEntityCreatedStatTracker.Init(session);
    m_matchOutcome = match_scene::MatchOutcome::Quit;
    m_ticksAtStart = m_clock.MonotonicTicks();
}

void MatchGameObserver::RecordMatchOutcome(match_scene::MatchOutcome outcome) {
    m_matchOutcome = outcome;
    m_totalTimeTakenInSeconds = engine::TimeSpan{m_clock.MonotonicTicks() - m_ticksAtStart}.TotalSeconds();
}

void EventProgressTracker::AddItemsCollected(const std::string& id, int count) {
    m_collectedItems[id] += count;
    m_unbankedCollectedItems[id] += count;
}

void EventProgressTracker::ClearUnbankedCollectedItems() {
    for (auto& [id, count] : m_unbankedCollectedItems) count = 0;
}

PostMatchGameObservationReactor::PostMatchGameObservationReactor(events::GameBrisaEventService& eventService,
                                                                 const MatchGameObserver& observer, EventProgressTracker& tracker,
                                                                 account::HeroModeService& finale)
    : m_gameBrisaEventService(eventService), m_matchGameObserver(observer), m_eventProgressTracker(tracker) {
    finale.OnHeroModeCompleted.Add(this, &PostMatchGameObservationReactor::CollectAndBankEventProgress);
}

void PostMatchGameObservationReactor::CollectAndBankEventProgress() {
    if (m_matchGameObserver.MatchOutcome() != MatchOutcome::Won) return;
    m_gameBrisaEventService.CollectItems(m_eventProgressTracker.UnbankedCollectedItems());
    m_eventProgressTracker.ClearUnbankedCollectedItems();
}

}  // namespace match_scene
