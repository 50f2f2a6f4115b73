#pragma once

#include "game/events/core/event_contracts.h"
#include "kit/framework/services/service.h"
#include "rules/account/game_account_provider.h"
#include "rules/events/end_of_content_event.h"
#include "services/dlc/dlc_enums.h"
#include "services/dlc/dlc_file.h"
#include "services/events/event_service.h"

namespace dlc {
class DLCService;
}

namespace events {

class EventGameDataModelProvider : public IGameDataModelProvider {
public:
    explicit EventGameDataModelProvider(account::GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    int CurrentMainProgression() const override;
    bool IsAccountAvailable() const override;

private:
    account::GameAccountProvider& m_gameAccountService;
};

class IUpdateFrequencyController {
public:
    virtual ~IUpdateFrequencyController() = default;
    // Whether the events are due for an update; asked once a frame.
    virtual bool Update() = 0;
};

// Says when a second has passed on the trusted clock.
class SecondSynchronizedUpdateFrequencyController : public IUpdateFrequencyController {
public:
    explicit SecondSynchronizedUpdateFrequencyController(const framework::ITimeProvider& timeService) : m_timeService(timeService) {}

    bool Update() override;

private:
    const framework::ITimeProvider& m_timeService;
    engine::DateTime m_nextUpdateTime;
};

// The game's way to its live events. It has them updated once a second, or at once for a screen that must not act on old news.
class GameBrisaEventService : public engine::Living,
                              public framework::IService,
                              public framework::IUpdateSubscriber,
                              public IGameBrisaEventService {
public:
    GameBrisaEventService(EventService& eventService, dlc::DLCService& dlcService, account::GameAccountProvider& gameAccountService,
                          const framework::ITimeProvider& timeService);

    EventService& BrisaEventService() const { return m_brisaEventService; }
    const IGameDataModelProvider& GameDataModelProvider() const { return m_gameDataModelProvider; }
    // Raised when the files of events have come.
    engine::Listeners<> OnEventDLCChanged;

    // Says how often the events are updated; without it, in every frame.
    std::unique_ptr<IUpdateFrequencyController> UpdateFrequencyController;
    void Update() override;
    void RequestNextUpdate() { m_updateRequested = true; }
    // Updates the events once they have begun, but only in the next frame: a board that is there already, without their medallions,
    // knows them from then on.
    engine::Task<> OnEventsBegun();
    // Updates all events. Unless it is forced, only when this frame has had no update.
    void UpdateNow(bool force);
    // Updates the events even while the catalog is being fetched.
    void ForceUpdateAllIndividualEvents();

    // The events that the next functions find are good until the next refresh; whoever keeps one takes a Ref, or holds it.
    bool HasCalendar() const override { return m_brisaEventService.HasCalendar(); }
    engine::List<IEvent*> GetAllEvents() const override;
    engine::Maybe<IEvent> GetEventById(std::string_view id) const { return m_brisaEventService.GetEventById(id).get(); }
    engine::Maybe<IEndOfContentEvent> GetEarliestEndOfContentEvent() const override;
    template <class T>
    std::shared_ptr<T> GetEarliestEventByType() const {
        return m_brisaEventService.GetEarliestEventByType<T>();
    }

    // The events that were active at the last update.
    engine::List<EventPtr> GetActiveEvents() const;
    template <class T>
    std::shared_ptr<T> TryGetActiveEvent() const {
        for (const EventPtr& event : GetActiveEvents()) {
            if (auto found = std::dynamic_pointer_cast<T>(event)) return found;
        }
        return nullptr;
    }

    // Gives the active events what a won level has brought.
    void CollectItems(const ItemAmounts& items);

private:
    void CacheActiveEvents();
    void OnDLCFileStateChange(const std::string& id, dlc::DLCFile::FSMState state, dlc::ManifestType manifestType);
    void OnEventDataChanged() { OnSaveDataChanged(); }
    void OnEndReported();

    EventService& m_brisaEventService;
    dlc::DLCService& m_DLCService;
    account::GameAccountProvider& m_gameAccountService;
    const EventGameDataModelProvider m_gameDataModelProvider;
    engine::List<EventPtr> m_currentActiveEvents;
    bool m_updatedThisFrame = false;
    bool m_updateRequested = false;
    bool m_hasNewFiles = false;  // files have arrived for which the events aren't refreshed yet
};

}  // namespace events
