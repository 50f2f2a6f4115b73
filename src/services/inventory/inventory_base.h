#pragma once

#include <cstdint>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace inventory {

// Why a quantity changed.
template <class Reason>
struct TransactionInfo {
    Reason currencyChangeReason{};
    std::string purchasedItem;  // what was bought or granted with it
    int purchasedItemQuantity = 0;
};

// Quantities by type. Listeners hear the type, its new quantity, the change and the reason for it; listeners for all types are
// called before those for one type.
template <class Type, class Reason>
class InventoryBase : public engine::Living {
public:
    using Info = TransactionInfo<Reason>;
    using ChangeListener = engine::Listener<Type, std::int64_t, std::int64_t, const Info&>;

    void AddDelegate(const ChangeListener& listener) { InventoryChangedEvent.Add(listener); }
    void RemoveDelegate(const ChangeListener& listener) { InventoryChangedEvent.Remove(listener); }
    void AddDelegate(Type type, const ChangeListener& listener) { m_inventoryTypeChangedEvents[type].Add(listener); }
    void RemoveDelegate(Type type, const ChangeListener& listener) { m_inventoryTypeChangedEvents[type].Remove(listener); }

    virtual int GetQuantity(Type type) const = 0;
    // Sets or changes a quantity, and returns the new one.
    virtual int SetQuantity(Type type, int quantity, const Info& info) = 0;
    virtual int ModifyQuantity(Type type, int delta, const Info& info) = 0;
    // Spends a quantity; false, and nothing is spent, when there isn't as much.
    bool TrySpendQuantity(Type type, int quantity, const Info& info) {
        if (GetQuantity(type) < quantity) return false;
        ModifyQuantity(type, -quantity, info);
        return true;
    }

protected:
    void InvokeInventoryTypeChangedEvent(Type type, std::int64_t quantity, std::int64_t delta, const Info& info) {
        InventoryChangedEvent.Raise(type, quantity, delta, info);
        InvokeTypeListeners(type, quantity, delta, info);
    }
    // Tells only the listeners of the one type.
    void InvokeTypeListeners(Type type, std::int64_t quantity, std::int64_t delta, const Info& info) {
        if (const auto* listeners = m_inventoryTypeChangedEvents.Find(type)) listeners->Raise(type, quantity, delta, info);
    }

private:
    using Listeners = engine::Listeners<Type, std::int64_t, std::int64_t, const Info&>;

    Listeners InventoryChangedEvent;
    engine::OrderedMap<Type, Listeners> m_inventoryTypeChangedEvents;
};

}  // namespace inventory
