#include "rules/events/event_items.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/event.h"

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

engine::Maybe<Event> FindCollector(const engine::List<IEvent*>& events, std::string_view itemName) {
    engine::Maybe<Event> collector, former;
    for (IEvent* candidate : events) {
        auto* const event = dynamic_cast<Event*>(candidate);
        const auto items = event ? event->GetComponentProxyByType<ComponentProxyCollectableItems>() : nullptr;
        if (!items || !items->CollectableItemsIds().Contains(itemName)) continue;
        if (!event->IsCollecting()) {
            former = event;
        } else if (!collector || event->StartTime() < collector->StartTime()) {
            collector = event;
        }
    }
    return collector ? collector : former;
}

}  // namespace events
