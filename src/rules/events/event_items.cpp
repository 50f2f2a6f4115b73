#include "rules/events/event_items.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"
#include "services/events/ievent.h"

namespace events {

EventCurrencyItem::EventCurrencyItem(IEvent& event, std::string itemName, int amount, int multiplier)
    : MultipliableItemAmount(amount, multiplier),
      m_event(event),
      m_eventClassName(engine::SimpleTypeName(typeid(event))),
      m_itemName(std::move(itemName)) {
    if (const auto* const collecting = dynamic_cast<const IEventWithCurrency*>(&event)) m_inventoryType = collecting->CurrencyType();
}

EventCurrencyItem::EventCurrencyItem(engine::Maybe<IEvent> event, account::InventoryTypeEnum inventoryType, std::string itemName,
                                     int amount, int multiplier)
    : MultipliableItemAmount(amount, multiplier), m_event(event.Get()), m_inventoryType(inventoryType), m_itemName(std::move(itemName)) {}

account::InventoryTypeEnum EventCurrencyItem::InventoryType() const {
    if (!m_inventoryType) foundation::LogUtils::ErrorLog("No inventory type found for event type " + m_eventClassName);
    return m_inventoryType.value();
}

}  // namespace events
