#pragma once

#include <optional>

#include "engine/assets/asset.h"
#include "game/account/rewards/weighted_rewards.h"
#include "kit/framework/services/service.h"
#include "services/settings/overrideable_settings_provider.h"

namespace inventory {

// More moves for the level that is played.
class ExtraMovesItem : public ItemAmount {
public:
    explicit ExtraMovesItem(int amount = 0) : ItemAmount(amount) {}
    std::string ItemName() const override { return "ExtraMoves"; }
};

// What is paid with the game's own currency: the price, and what the player gets for it.
struct TransactionSettings {
    account::InventoryItem Cost;
    engine::List<ItemPtr> Items;

    void Describe(engine::Fields& f);
};

// An item as settings from afar name it, with its kind.
struct JsonItemAmount : account::JsonInventoryItem {
    std::string Type;

    // An unknown kind throws an engine::DataError.
    ItemPtr ToItem() const;
    void Describe(engine::Fields& f);
};

// The same transaction, from afar.
struct JsonTransactionSettings {
    account::JsonInventoryItem TransactionCost;
    engine::List<JsonItemAmount> TransactionItems;

    TransactionSettings ToTransactionSettings() const;
    void Describe(engine::Fields& f);
};

// An offer with its texts.
struct PurchasePopupSettings {
    std::string TitleTextKey;
    std::string MessageTextKey;
    inventory::TransactionSettings TransactionSettings;

    void Describe(engine::Fields& f);
};

struct JsonPurchasePopupSettings {
    JsonTransactionSettings Settings;
    std::string TitleTextKey;
    std::string MessageTextKey;

    void Describe(engine::Fields& f);
};

// How each boost is sold to a player who has none left.
class BoostPurchaseSettings {
public:
    // None for what isn't for sale.
    engine::Maybe<const PurchasePopupSettings> TryGetPurchasePopupSettingsForInventoryType(account::InventoryTypeEnum type) const;
    // Its share of the price, rounded down; 0, which is logged, when it isn't for sale.
    int GetCostOfSingleBoostOfType(account::InventoryTypeEnum type) const;

protected:
    engine::OrderedMap<account::InventoryTypeEnum, PurchasePopupSettings> m_boostPurchaseSettings;
};

class BoostPurchaseSettingsSO : public engine::Asset, public BoostPurchaseSettings {
public:
    void Describe(engine::Fields& f) override;
};

class BoostPurchaseSettingsModel : public settings::GameSettingsDataModel, public BoostPurchaseSettings {
public:
    engine::OrderedMap<account::InventoryTypeEnum, JsonPurchasePopupSettings> SettingsDict;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.boost-purchase-settings-model.v1"; }
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;
};

class BoostPurchaseSettingsProviderService
    : public settings::OverrideableSettingsProvider<BoostPurchaseSettings, BoostPurchaseSettingsSO, BoostPurchaseSettingsModel>,
      public framework::IService {
public:
    using OverrideableSettingsProvider::OverrideableSettingsProvider;
};

}  // namespace inventory
