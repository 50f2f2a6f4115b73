#pragma once

#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "services/events/ievent.h"

namespace events {

// The live event that those play who have won all levels.
class IEndOfContentEvent : public virtual IEvent {
public:
    virtual bool PlayerParticipating() const = 0;
    // The stage that the player plays; the first is 1.
    virtual int GetStageIndex() const = 0;
    virtual bool IsEndTimeReached() const = 0;
    // Whether the next event may begin. That can be so while this one still waits for the player to see how it ended.
    virtual bool IsTimeForNext() const = 0;
    // How much the level that is being played would add to the event's progress.
    virtual int GetCurrentLevelProgress(const engine::OrderedMap<std::string, int>& collectedItems) const = 0;
    // The text that tells a player what he loses in this event if he gives the level up.
    virtual std::string LoseLabel() const = 0;

    virtual void TryConsumeProgressChangeMessage() = 0;
    virtual void RefreshLeaderboard() = 0;
};

// All live events there are.
class IGameBrisaEventService {
public:
    virtual ~IGameBrisaEventService() = default;

    engine::Listeners<> OnRefreshedEvents;  // the list of events has changed
    engine::Listeners<> OnSaveDataChanged;  // the player's progress in an event has changed

    // Whether the calendar has come. Until then, that there is no event says nothing.
    virtual bool HasCalendar() const = 0;
    // All events, in whatever state.
    virtual engine::List<IEvent*> GetAllEvents() const = 0;
    virtual engine::Maybe<IEndOfContentEvent> GetEarliestEndOfContentEvent() const = 0;
};

}  // namespace events
