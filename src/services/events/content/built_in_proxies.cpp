/*
 * Turns an event's components into forms that are quick to ask: a set of item ids, a map of
 * whole-number criteria and a map of level groups. The constructors do this once, and later calls
 * read only what they gathered. The item counts are the exception: they live in the event's saved
 * data, and every call fetches them from there. Whatever touches a count first checks that the
 * event collects the item.
 */
#include "services/events/content/built_in_proxies.h"

#include <charconv>

#include "engine/base/text.h"
#include "services/events/content/component_models.h"
#include "services/events/event.h"

namespace events {

ComponentProxyCollectableItems::ComponentProxyCollectableItems(Event& parentEvent) : ComponentProxy(parentEvent) {
    for (const auto& [rel, item] : parentEvent.GetComponentsByType<ComponentCollectableItemsModel>()) {
        m_collectableItemsIds.Add(item->data.type);
    }
}

ItemAmounts& ComponentProxyCollectableItems::Collected() const {
    return ParentEvent().GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems;
}

std::optional<int> ComponentProxyCollectableItems::TryGetCollectedItemValue(std::string_view id) const {
    return Collects(id) ? std::optional(Collected()[id]) : std::nullopt;
}

// An amount of 0 for a collected item also returns true: the result tells whether the item belongs
// to the event, not whether the count grew.
bool ComponentProxyCollectableItems::CollectItemById(std::string_view id, std::uint32_t amount) {
    if (!Collects(id)) return false;
    int& count = Collected()[id];
    // The sum saturates instead of wrapping, so a huge amount can't turn the count negative.
    count = engine::SaturatedSum(count, amount);
    return true;
}

void ComponentProxyCollectableItems::CollectItems(const ItemAmounts& items) {
    // A negative amount must become 0 before it is converted to unsigned: -5 would otherwise
    // arrive as 4294967291. Items that the event doesn't collect are skipped without notice.
    for (const auto& [id, amount] : items) CollectItemById(id, std::max(amount, 0));
}

bool ComponentProxyCollectableItems::ConsumeItemById(std::string_view id, std::uint32_t amount) {
    // Find adds no entry for an item without a count. The comparison below is std::cmp_less
    // because the types differ in sign: 3 from 5 leaves 2, 7 from 5 leaves 0, and a negative count
    // also becomes 0.
    int* const count = Collects(id) ? Collected().Find(id) : nullptr;
    if (!count) return false;
    *count = std::cmp_less(amount, *count) ? *count - static_cast<int>(amount) : 0;
    return true;
}

bool ComponentProxyCollectableItems::HasCollectedSomething() const {
    // The saved counts may include items that the event doesn't list, so each one is checked
    // against the set as well as against 0.
    return std::ranges::any_of(Collected(), [this](const auto& item) { return item.second > 0 && Collects(item.first); });
}

ComponentProxyCriteria::ComponentProxyCriteria(Event& parentEvent) : ComponentProxy(parentEvent) {
    for (const auto& [rel, criterion] : parentEvent.GetComponentsByType<ComponentCriterionModel>()) {
        // A criterion of unknown type is passed over, so the map holds known types only.
        if (const auto type = engine::ParseWireText<CriterionType>(criterion->data.type))
            TryAddAsInteger(*type, engine::Trim(criterion->data.value));
    }
}

void ComponentProxyCriteria::TryAddAsInteger(CriterionType type, std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be a number that fits an int. "12" is kept; "12a" stops early,
    // "3000000000" is out of range and an empty text has no digits, so these leave no value.
    if (error == std::errc() && end == text.data() + text.size()) m_values.Set(type, value);
}

std::optional<int> ComponentProxyCriteria::TryGetIntegerValue(CriterionType type) const {
    const int* const value = m_values.Find(type);
    return value ? std::optional(*value) : std::nullopt;
}

ComponentProxyLevelGroups::ComponentProxyLevelGroups(Event& parentEvent) : ComponentProxy(parentEvent) {
    for (const auto& [rel, group] : parentEvent.GetComponentsByType<ComponentLevelGroupsModel>())
        m_levelGroups.Set(rel, group->data.levels);
}

engine::List<std::string> ComponentProxyLevelGroups::LevelGroupIds() const {
    engine::List<std::string> ids;
    for (const auto& [id, levels] : m_levelGroups) ids.Add(id);
    return ids;
}

engine::Maybe<const engine::List<int>> ComponentProxyLevelGroups::GetFirstLevelGroup() const {
    // Without the check an empty map would have its end iterator read. The result points into the
    // map, so it lasts no longer than this proxy. First means first in the map's own order.
    return m_levelGroups.empty() ? nullptr : &m_levelGroups.begin()->second;
}

}  // namespace events
