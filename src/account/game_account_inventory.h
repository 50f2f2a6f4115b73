#pragma once

#include "account/inventory_items.h"
#include "inventory/deferred_inventory.h"
#include "presentation/counters/observable.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

using CurrencyTransactionInfo = inventory::TransactionInfo<CurrencyChangeReason>;

// What the player owns, kept with the account.
class GameAccountInventory : public inventory::InventoryBase<InventoryTypeEnum, CurrencyChangeReason> {
public:
    explicit GameAccountInventory(foundation::IBufferedDataProvider& account) : m_account(account) {}

    int GetQuantity(InventoryTypeEnum type) const override;
    int SetQuantity(InventoryTypeEnum type, int quantity, const Info& info) override;
    int ModifyQuantity(InventoryTypeEnum type, int delta, const Info& info) override;

private:
    foundation::IBufferedDataProvider& m_account;
};

// As much of it as the player has seen arrive; never less than nothing.
class GameAccountDeferredInventory : public inventory::DeferredInventory<InventoryTypeEnum, CurrencyChangeReason>,
                                     public presentation::IObservable<InventoryTypeEnum, std::int64_t, CurrencyTransactionInfo> {
public:
    explicit GameAccountDeferredInventory(GameAccountInventory& inventory);

    std::int64_t GetCurrent(InventoryTypeEnum type) const override { return std::max(GetQuantity(type), 0); }

private:
    void OnChanged(InventoryTypeEnum type, std::int64_t quantity, std::int64_t delta, const Info& info);
};

}  // namespace account
