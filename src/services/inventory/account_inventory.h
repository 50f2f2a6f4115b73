/*
 * Keeps an integer for each value of an enum among an account's buffered data. The constructor
 * builds the keys once, and reading and writing both look them up through KeyOf. A change by an
 * amount is turned into a new quantity and ends in SetQuantity, which stores the number first and
 * raises the change event after it.
 */
#pragma once

#include "engine/base/enum_names.h"
#include "engine/base/numbers.h"
#include "kit/foundation/account/base_data.h"
#include "kit/foundation/log_utils.h"
#include "services/inventory/inventory_base.h"

namespace inventory {

// The plainest inventory: each quantity is a number of an account, "Inv_Dice". It knows no bounds.
template <class Type, class Reason>
class AccountInventory : public InventoryBase<Type, Reason> {
public:
    using Info = TransactionInfo<Reason>;

    static constexpr const char* k_inventoryKeyPrefix = "Inv_";

    explicit AccountInventory(foundation::IBufferedDataProvider& account) : m_account(account) {
        for (const Type type : engine::EnumValues<Type>()) m_cachedTypeKeys.Set(type, k_inventoryKeyPrefix + engine::EnumName(type));
    }

    int GetQuantity(Type type) const override { return m_account.Ints().GetValueOrDefault(KeyOf(type)); }

    int SetQuantity(Type type, int quantity, const Info& info) override {
        // Held in 64 bits so that the difference below can't overflow: from -2,000,000,000 to
        // 2,000,000,000 it is 4,000,000,000.
        const std::int64_t before = GetQuantity(type);
        // An equal quantity is neither stored nor announced.
        if (quantity == before) return quantity;
        m_account.Ints().Set(KeyOf(type), quantity);
        this->InvokeInventoryTypeChangedEvent(type, quantity, quantity - before, info);
        return quantity;
    }

    int ModifyQuantity(Type type, int delta, const Info& info) override {
        // A double holds the sum of two ints exactly, where an int could overflow.
        return SetQuantity(type, engine::ToInt(static_cast<double>(GetQuantity(type)) + delta), info);
    }

private:
    const std::string& KeyOf(Type type) const {
        if (!m_cachedTypeKeys.Contains(type))
            foundation::LogUtils::ErrorLog(fmt::format("Couldn't find the cached key for {}", engine::EnumName(type)));
        return m_cachedTypeKeys.At(type);
    }

    foundation::IBufferedDataProvider& m_account;
    engine::OrderedMap<Type, std::string> m_cachedTypeKeys;
};

}  // namespace inventory
