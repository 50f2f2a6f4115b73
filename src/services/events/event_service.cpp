#include "services/events/event_service.h"

#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/events/event_log.h"

namespace events {

// How long after its end an event's saved data is kept, for prizes. The studio lists no event for longer.
static const engine::TimeSpan k_timeForPrizes = engine::TimeSpan::Days(14);

const foundation::IDebug& EventLog() {
    static const auto s_debug = foundation::DebugManager::GetDebug<EventService>();
    return s_debug;
}

// Whether the saved game holds something that the player has won, or may have won by his rank, in an event that ended before it left the
// calendar.
static bool HoldsPrize(EventService& events, const dlc::EventModel& unlisted) {
    // After so many catalogs an event is given up. One that can't be concluded, say as its ranks can't be read any more, would keep
    // the next of its kind from beginning for ever.
    constexpr int k_mostCatalogs = 20;
    if (unlisted.CatalogsWithoutIt > k_mostCatalogs) return false;
    if (events.PlayerState().IsEmpty()) return true;  // the saved game hasn't been read yet, so a prize can't be ruled out
    EventSavedData& saved = *events.PlayerState().GetOrCreateEventData(unlisted.ContentId);
    const SavedDataEvent& run = saved.GetSavedDataOfType<SavedDataEvent>();
    // A league's final ranks make its prizes claimable. A race pays as soon as its ranks are there.
    const bool isRankToCome =
        run.EndTime == engine::DateTime() && !saved.GetSavedDataOfType<SavedDataTeamLeaderboard>().LeaderboardUrl.empty();
    const bool isInRaces = !saved.GetSavedDataOfType<SavedDataRaceLeaderboard>().LeaderboardUrl.empty();
    const bool hasPrize = isRankToCome || isInRaces || !saved.GetSavedDataOfType<SavedDataRewards>().Claimable.empty();
    if (!hasPrize || run.IsPast) return false;
    // An event that has left the calendar before its end was withdrawn.
    const framework::ITimeProvider& time = events.Setup().timeService;
    return !time.IsCertain() || time.UtcNow() > engine::DateTime::Parse(unlisted.EndAt).value_or(engine::DateTime());
}

EventService::EventService(EventServiceSetup setup)
    : m_setup(setup), m_eventsPlayerState(setup.types.SavedData), m_assetsManager(setup.dlcService) {
    backend::GMPlayerStateService& playerState = m_setup.gameManagerService.PlayerStateService();
    playerState.RegisterDataProvider(m_eventsPlayerState);
    playerState.OnReplaced.Add(this, &EventService::OnGameReplaced);
    m_setup.contentEngineService.SetNeededEvents([this](const dlc::EventModel& unlisted) { return HoldsPrize(*this, unlisted); });
}

// Called when the game of another device takes the place of this one. The events are released, and made anew from its data with the
// next refresh, as after a restart.
void EventService::OnGameReplaced() {
    Reset();
    m_fetchesBeforeGame = m_setup.contentEngineService.FetchCount();
}

void EventService::CompleteInitialisation() {
    m_permitEventUpdates = true;
    RefreshEventsFromContentEngine();
}

bool EventService::RefreshEventsFromContentEngine() {
    m_setup.contentEngineService.UpdateData();
    const dlc::ContentCatalogModel& content = m_setup.contentEngineService.ContentData();
    if (content.UserId != m_contentUserId) {
        Reset();
        m_contentUserId = content.UserId;
    }
    if (!content.IsRemote()) return false;

    const EventCatalog& catalog = content.EventCatalog.Catalog;
    m_assetsManager.Update(catalog);
    m_textManager.Update(catalog);
    RefreshEvents(catalog);
    m_hasCalendar = content.Fetch >= m_fetchesBeforeGame;
    // Saved data of events that aren't listed is deleted, but only by a calendar that was fetched after the saved game had come. An
    // older one may lack events that were played on another device.
    const bool isLater = content.Fetch > std::max(m_fetchesBeforeGame, 0);
    // The studio may leave an event out by mistake for a few minutes, so its data stays as long as there may be prizes for the
    // player. While the clock is uncertain, nothing is deleted for its age.
    const framework::ITimeProvider& time = m_setup.timeService;
    const engine::DateTime oldestEnd = time.IsCertain() ? time.UtcNow() - k_timeForPrizes : engine::DateTime();
    m_eventsPlayerState.PurgeUnreferencedData([&](const std::string& id, EventSavedData& data) {
        return !isLater || content.EventCatalog.IsListed(id) || data.GetSavedDataOfType<SavedDataEvent>().RunEndTime > oldestEnd;
    });
    UpdateEvents();
    return true;
}

void EventService::RefreshEvents(const EventCatalog& catalog) {
    for (const auto& [id, event] : Events(m_eventsById)) {
        const dlc::EventModel* const model = catalog.Find(id);
        if (!model || !event->UpdateData(*model)) PurgeEvent(id);
    }
    for (const auto& [id, event] : Events(m_eventsById)) {
        if (event->IsOnAgain() || event->IsOnEarly()) PurgeEvent(id);
    }
    engine::List<EventPtr> made;
    for (const auto& [id, model] : catalog) {
        if (m_eventsById.Contains(id) || !m_assetsManager.AllAssetsInstalledForEvent(id)) continue;
        const EventPtr event = m_setup.types.Events.CreateEvent(*this, model);
        if (!event) continue;
        m_eventsById.Set(id, event);
        made.Add(event);
    }
    // Events are initialised when all are made, as some ask how they stand to others of their kind.
    for (const EventPtr& event : made) InitialiseEvent(*event);
}

void EventService::InitialiseEvent(Event& event) {
    try {
        event.Initialise();
    } catch (const std::exception& error) {
        ReportBrokenContent(fmt::format("[EventService] Failing to initialise the event '{}': {}", event.Id(), error.what()));
        PurgeEvent(event.Id());
    }
}

void EventService::PurgeEvent(const std::string& id) {
    const EventPtr event = m_eventsById.At(id);
    m_eventsById.Remove(id);
    event->Release();
}

void EventService::Reset() {
    m_hasCalendar = false;
    for (const auto& [id, event] : std::exchange(m_eventsById, {})) event->Release();
    m_assetsManager.Clear();
    m_textManager.Clear();
    m_ruleFunctions.Reset();
}

void EventService::UpdateEvents() {
    if (!m_permitEventUpdates || !m_setup.contentEngineService.AreEventServiceEventUpdatesSafe()) return;
    m_assetsManager.RetryFailedDownloads(m_setup.timeService.UtcNow());
    // Takes in a new calendar before the events are updated, so that none ends by the old one.
    const bool isAnyEarly = std::ranges::any_of(m_eventsById, [](const auto& entry) { return entry.second->IsOnEarly(); });
    // A refresh updates the events itself, so nothing is left to do after it.
    if ((isAnyEarly || m_setup.contentEngineService.HasNewCatalog()) && RefreshEventsFromContentEngine()) return;

    // Walks over a copy, as a listener to an event may have the catalog refreshed.
    engine::List<EventPtr> events;
    events.reserve(m_eventsById.size());
    for (const auto& [id, event] : m_eventsById) events.Add(event);
    for (const EventPtr& event : events) event->Update();
    for (const EventPtr& event : events) event->TerminateEvent();
}

EventPtr EventService::GetEventById(std::string_view id) const {
    const EventPtr* const event = m_eventsById.Find(id);
    return event ? *event : nullptr;
}

EventService::Events EventService::GetEventsInStateCategory(EventStateCategory category) const {
    Events found;
    for (const auto& [id, event] : m_eventsById) {
        if (event->CurrentState() && event->StateCategory() == category) found.Set(id, event);
    }
    return found;
}

EventPtr EventService::GetEarliestEvent(bool (*isMeant)(const Event&)) const {
    EventPtr earliest;
    for (const auto& [id, event] : m_eventsById) {
        // For an event that hasn't found its state yet, the saved game and the dates say whether it is over.
        if (!isMeant(*event) || (!event->IsOn() && (event->IsPast() || event->IsMissed()))) continue;
        if (!earliest || event->StartTime() < earliest->StartTime()) earliest = event;
    }
    return earliest;
}

void EventService::CollectItemById(const std::string& id, int amount) { CollectItems({{id, amount}}); }

void EventService::CollectItems(const ItemAmounts& items) {
    for (const auto& [id, event] : GetActiveEvents()) event->CollectItems(items);
}

void EventService::UpdateLeaderboardScores(Scores& scores, const Scores& eventScores) const {
    for (const auto& [id, event] : GetActiveEvents()) {
        const auto leaderboard = event->GetModule<ILeaderboardScoreModule>();
        if (!leaderboard) continue;
        if (const auto* const score = eventScores.Find(leaderboard->ScoreType())) scores.Set(leaderboard->PlayerScoreId(), *score);
    }
}

std::string EventService::GetAssetPath(std::string_view eventId, std::string_view assetId) const {
    return m_assetsManager.GetAssetPath(eventId, assetId);
}

std::string EventService::GetLocalisedText(std::string_view eventId, std::string_view textId) const {
    return m_textManager.GetLocalisedText(eventId, textId);
}

void EventService::ReportBrokenContent(const std::string& problem) {
    if (m_reportedProblems.Add(problem)) EventLog().Error(problem);
}

}  // namespace events
