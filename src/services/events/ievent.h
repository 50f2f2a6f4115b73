#pragma once

#include <string>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"

namespace events {

enum class EventStateCategory { Loading, Announcement, Active, Ending, Terminated };

// How much there is of each collectable item, by its id.
using ItemAmounts = engine::OrderedMap<std::string, int>;

class IEndTimeProvider {
public:
    virtual ~IEndTimeProvider() = default;
    virtual engine::DateTime EndTime() const = 0;
};

// Something that goes on in the game for some days: what those see of an Event who only hand it things.
class IEvent {
public:
    virtual ~IEvent() = default;
    virtual std::string Id() const = 0;
    virtual EventStateCategory StateCategory() const = 0;
    // Whether the event has begun for the player, and isn't over for him yet.
    bool IsOn() const { return StateCategory() == EventStateCategory::Active || StateCategory() == EventStateCategory::Ending; }
    // Lets the event look at the time and at its progress.
    virtual void Update() {}
    // Hands over what was collected in a level that was won. Most events look for one thing only, some for nothing.
    virtual void CollectItems(const ItemAmounts&) {}
    // Hands over an amount of one of the event's own items, as a reward gives it. Less than nothing counts as nothing.
    virtual void CollectItemById(const std::string&, int) {}
};

}  // namespace events
