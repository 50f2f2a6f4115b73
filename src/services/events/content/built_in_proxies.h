/*
 * Typed views of an event's collectable items, criteria and level groups, each built from the
 * components of one class when the proxy is constructed. Lookups answer with an empty optional or
 * Maybe when the event lacks what is asked for, so callers can tell a missing value from 0. Only
 * the item proxy changes anything, and it does so in the event's saved data. The other two just
 * read what they gathered.
 */
#pragma once

#include <optional>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "services/events/content/component_proxy.h"
#include "services/events/ievent.h"

namespace events {

// What the event collects, and how much of it the player has.
class ComponentProxyCollectableItems : public ComponentProxy {
public:
    explicit ComponentProxyCollectableItems(Event& parentEvent);

    const engine::OrderedSet<std::string>& CollectableItemsIds() const { return m_collectableItemsIds; }
    // For an item that the event doesn't collect these return none or false.
    std::optional<int> TryGetCollectedItemValue(std::string_view id) const;
    bool CollectItemById(std::string_view id, std::uint32_t amount);
    // Adds each amount through CollectItemById, so the same check and limit hold for every entry.
    void CollectItems(const ItemAmounts& items);
    // Takes an amount away, down to 0. False too for what was never counted.
    bool ConsumeItemById(std::string_view id, std::uint32_t amount);
    bool HasCollectedSomething() const;

private:
    // An empty id counts as not collected, even if a component's type was left empty.
    bool Collects(std::string_view id) const { return !id.empty() && m_collectableItemsIds.Contains(id); }
    // Const although the result can be changed: the counts belong to the event's saved data, not
    // to this proxy. They therefore outlive it, and a new proxy for the same event goes on with
    // them.
    ItemAmounts& Collected() const;

    // A set, so an item named by two components appears once.
    engine::OrderedSet<std::string> m_collectableItemsIds;
};

enum class CriterionType { VisibilityLevel, RequiredLevel, RandomSeed, EventDuration };

// The table from which engine::ParseWireText finds a type by its text in data. The parameter has
// no name because only its type matters, to pick this overload. A new criterion type needs a pair
// here, or its text isn't recognised. The text needn't resemble the name: RandomSeed is "seed-id".
constexpr auto WireTexts(CriterionType) {
    return std::to_array<engine::WireText<CriterionType>>({{CriterionType::VisibilityLevel, "visibility-level"},
                                                           {CriterionType::RequiredLevel, "required-level"},
                                                           {CriterionType::RandomSeed, "seed-id"},
                                                           {CriterionType::EventDuration, "event-duration"}});
}

// The event's criteria: visibility level, required level, random seed and duration.
class ComponentProxyCriteria : public ComponentProxy {
public:
    explicit ComponentProxyCriteria(Event& parentEvent);

    // None means that the event has no such criterion or that its value isn't a whole number; the
    // two can't be told apart here.
    std::optional<int> TryGetIntegerValue(CriterionType type) const;
    std::optional<int> TryGetVisibilityLevel() const { return TryGetIntegerValue(CriterionType::VisibilityLevel); }
    std::optional<int> TryGetRequiredLevel() const { return TryGetIntegerValue(CriterionType::RequiredLevel); }
    std::optional<int> TryGetRandomSeed() const { return TryGetIntegerValue(CriterionType::RandomSeed); }
    std::optional<int> TryGetEventDuration() const { return TryGetIntegerValue(CriterionType::EventDuration); }

private:
    // Expects text that is already trimmed, since a leading space would make it fail.
    void TryAddAsInteger(CriterionType type, std::string_view text);

    engine::OrderedMap<CriterionType, int> m_values;
};

// Keeps a copy of each group's levels under the rel of its component, the id that the methods take
// and return.
class ComponentProxyLevelGroups : public ComponentProxy {
public:
    explicit ComponentProxyLevelGroups(Event& parentEvent);

    engine::List<std::string> LevelGroupIds() const;
    // The result points into the map and is empty for an unknown id.
    engine::Maybe<const engine::List<int>> TryGetLevelGroupById(std::string_view id) const { return m_levelGroups.Find(id); }
    engine::Maybe<const engine::List<int>> GetFirstLevelGroup() const;

private:
    engine::OrderedMap<std::string, engine::List<int>> m_levelGroups;
};

}  // namespace events
