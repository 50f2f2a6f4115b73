#include "game/events/core/game_brisa_event_service.h"

#include "engine/base/waits.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_provider.h"
#include "services/dlc/dlc_service.h"

namespace events {

int EventGameDataModelProvider::CurrentMainProgression() const {
    return IsAccountAvailable() ? m_gameAccountService.Account().MatchGameProgress().GetLevelIndex() : -1;
}

bool EventGameDataModelProvider::IsAccountAvailable() const { return static_cast<bool>(m_gameAccountService.ActiveAccount()); }

bool SecondSynchronizedUpdateFrequencyController::Update() {
    using engine::TimeSpan;
    const engine::DateTime now = m_timeService.UtcNow();
    if (!framework::IsPauseOver(now, m_nextUpdateTime, TimeSpan::Seconds(1))) return false;
    const std::int64_t milliseconds = m_nextUpdateTime.ticks % TimeSpan::k_ticksPerSecond / TimeSpan::k_ticksPerMillisecond;
    m_nextUpdateTime = now + TimeSpan{TimeSpan::k_ticksPerSecond - milliseconds * TimeSpan::k_ticksPerMillisecond};
    return true;
}

GameBrisaEventService::GameBrisaEventService(EventService& eventService, dlc::DLCService& dlcService,
                                             account::GameAccountProvider& gameAccountService, const framework::ITimeProvider& timeService)
    : m_brisaEventService(eventService),
      m_DLCService(dlcService),
      m_gameAccountService(gameAccountService),
      m_gameDataModelProvider(gameAccountService) {
    UpdateFrequencyController = std::make_unique<SecondSynchronizedUpdateFrequencyController>(timeService);
    dlcService.OnDLCFileStateChange.Add(this, &GameBrisaEventService::OnDLCFileStateChange);
    eventService.OnSaveDataChanged().Add(this, &GameBrisaEventService::OnEventDataChanged);
    eventService.OnEndReported.Add(this, &GameBrisaEventService::OnEndReported);
}

void GameBrisaEventService::Update() {
    m_updatedThisFrame = false;
    if (std::exchange(m_updateRequested, false) || !UpdateFrequencyController || UpdateFrequencyController->Update())
        UpdateNow(/*force*/ true);
}

engine::Task<> GameBrisaEventService::OnEventsBegun() {
    co_await engine::NextFrame();
    UpdateNow(/*force*/ true);
    RequestNextUpdate();  // some events begin only when another has ended
}

void GameBrisaEventService::UpdateNow(bool force) {
    if (m_updatedThisFrame && !force) return;
    m_brisaEventService.UpdateEvents();
    CacheActiveEvents();
    m_updatedThisFrame = true;
}

void GameBrisaEventService::ForceUpdateAllIndividualEvents() {
    for (const auto& [id, event] : EventService::Events(m_brisaEventService.GetAllEvents())) event->Update();
}

void GameBrisaEventService::CacheActiveEvents() {
    engine::List<EventPtr> active;
    for (const auto& [id, event] : m_brisaEventService.GetAllEvents()) {
        if (event->StateCategory() == EventStateCategory::Active) active.Add(event);
    }
    if (active == m_currentActiveEvents) return;
    m_currentActiveEvents = std::move(active);
    OnRefreshedEvents();
}

engine::List<IEvent*> GameBrisaEventService::GetAllEvents() const {
    engine::List<IEvent*> events;
    for (const auto& [id, event] : m_brisaEventService.GetAllEvents()) events.Add(event.get());
    return events;
}

engine::Maybe<IEndOfContentEvent> GameBrisaEventService::GetEarliestEndOfContentEvent() const {
    const auto isMeant = [](const Event& event) { return dynamic_cast<const IEndOfContentEvent*>(&event) != nullptr; };
    return dynamic_cast<IEndOfContentEvent*>(m_brisaEventService.GetEarliestEvent(isMeant).get());
}

engine::List<EventPtr> GameBrisaEventService::GetActiveEvents() const {
    engine::List<EventPtr> events = m_currentActiveEvents;
    std::erase_if(events, [](const EventPtr& event) { return event->IsReleased(); });
    return events;
}

void GameBrisaEventService::CollectItems(const ItemAmounts& items) {
    CacheActiveEvents();
    for (const EventPtr& event : GetActiveEvents()) {
        engine::Guarded(event->Id(), [&] {
            if (auto* const modifying = dynamic_cast<IEventWithModifiableCollectables*>(event.get())) {
                modifying->CollectItemsWithModifications(items);
            } else {
                event->CollectItems(items);
            }
        });
    }
}

void GameBrisaEventService::OnDLCFileStateChange(const std::string&, dlc::DLCFile::FSMState state, dlc::ManifestType manifestType) {
    using enum dlc::DLCFile::FSMState;
    if (manifestType != dlc::ManifestType::EventContent) return;
    m_hasNewFiles |= state == Installed;
    if (!m_hasNewFiles) return;
    for (const auto underWay : {Downloading, ReadyToInstall, Installing}) {
        if (m_DLCService.HasDLCFilesForFilterAndManifestType(dlc::IDLCFileCatalog::InState(underWay), manifestType)) return;
    }
    m_hasNewFiles = false;
    // At a start the files of events are there before the account, which events read when they are made.
    if (m_gameDataModelProvider.IsAccountAvailable()) m_brisaEventService.RefreshEventsFromContentEngine();
    OnEventDLCChanged();
}

void GameBrisaEventService::OnEndReported() {
    if (m_gameDataModelProvider.IsAccountAvailable()) m_gameAccountService.Account().SetPendingSaveFlag();
}

}  // namespace events
