#pragma once

#include "engine/assets/asset.h"
#include "game/account/rewards/inventory_items.h"
#include "kit/framework/services/service.h"

namespace inventory {

// What is paid with the game's own currency: the price, and what the player gets for it.
struct TransactionSettings {
    account::InventoryItem Cost;
    engine::List<ItemPtr> Items;

    void Describe(engine::Fields& f);
};

// An offer with its texts.
struct PurchasePopupSettings {
    std::string TitleTextKey;
    std::string MessageTextKey;
    inventory::TransactionSettings TransactionSettings;

    void Describe(engine::Fields& f);
};

// How each boost is sold to a player who has none left.
class BoostPurchaseSettingsSO : public engine::Asset {
public:
    // None for what isn't for sale.
    engine::Maybe<const PurchasePopupSettings> TryGetPurchasePopupSettingsForInventoryType(account::InventoryTypeEnum type) const;
    // Its share of the price, rounded down; 0, which is logged, when it isn't for sale.
    int GetCostOfSingleBoostOfType(account::InventoryTypeEnum type) const;

    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<account::InventoryTypeEnum, PurchasePopupSettings> m_boostPurchaseSettings;
};

class BoostPurchaseSettingsProviderService : public engine::Living, public framework::IService {
public:
    explicit BoostPurchaseSettingsProviderService(std::shared_ptr<const BoostPurchaseSettingsSO> settings)
        : m_settings(std::move(settings)) {}

    const BoostPurchaseSettingsSO& GetSettings() const { return *m_settings; }

private:
    const std::shared_ptr<const BoostPurchaseSettingsSO> m_settings;
};

}  // namespace inventory
