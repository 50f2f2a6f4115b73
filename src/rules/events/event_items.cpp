#include "rules/events/event_items.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"
#include "services/events/ievent.h"

namespace events {

static constexpr std::pair<std::string_view, account::InventoryTypeEnum> k_inventoryTypesOfEvents[] = {
    {"BoardCollectionEvent", account::InventoryTypeEnum::BoardCollectEventToken},
    {"PictureRevealEvent", account::InventoryTypeEnum::PictureRevealToken},
    {"MinigameDigEvent", account::InventoryTypeEnum::MinigameDigToken},
    {"MultiplierLeaderboardEvent", account::InventoryTypeEnum::MultiplierLeaderboardToken},
    {"RewardTrackEvent", account::InventoryTypeEnum::RewardTrackEventCurrency},
    {"EndOfContentEvent", account::InventoryTypeEnum::EndOfContentToken},
    {"CompetitiveBurstEvent", account::InventoryTypeEnum::CompetitiveBurstEventToken},
};

EventCurrencyItem::EventCurrencyItem(IEvent& event, std::string itemName, int amount, int multiplier)
    : MultipliableItemAmount(amount, multiplier),
      m_event(event),
      m_eventClassName(engine::SimpleTypeName(typeid(event))),
      m_itemName(std::move(itemName)) {
    for (const auto& [className, type] : k_inventoryTypesOfEvents) {
        if (className == m_eventClassName) m_inventoryType = type;
    }
}

EventCurrencyItem::EventCurrencyItem(engine::Maybe<IEvent> event, account::InventoryTypeEnum inventoryType, std::string itemName,
                                     int amount, int multiplier)
    : MultipliableItemAmount(amount, multiplier), m_event(event.Get()), m_inventoryType(inventoryType), m_itemName(std::move(itemName)) {}

account::InventoryTypeEnum EventCurrencyItem::InventoryType() const {
    if (!m_inventoryType) foundation::LogUtils::ErrorLog("No inventory type found for event type " + m_eventClassName);
    return m_inventoryType.value();
}

}  // namespace events
