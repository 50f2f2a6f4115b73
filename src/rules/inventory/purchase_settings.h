#pragma once

#include "engine/assets/asset.h"
#include "kit/framework/services/service.h"
#include "rules/inventory/transaction_settings.h"
#include "services/settings/overrideable_settings_provider.h"

namespace inventory {

// An offer with its texts.
struct PurchasePopupSettings {
    std::string TitleTextKey;
    std::string MessageTextKey;
    inventory::TransactionSettings TransactionSettings;

    void Describe(engine::Fields& f);
};

struct JsonPurchasePopupSettings {
    JsonTransactionSettings Settings;
    std::optional<std::string> TitleTextKey;
    std::optional<std::string> MessageTextKey;

    void Describe(engine::Fields& f);
};

// How each boost is sold to a player who has none left.
class BoostPurchaseSettings {
public:
    // The offer for a boost; none when it isn't for sale. It is a copy, since new settings may arrive while the offer is shown.
    std::optional<PurchasePopupSettings> TryGetPurchasePopupSettingsForInventoryType(account::InventoryTypeEnum type) const;
    bool IsForSale(account::InventoryTypeEnum type) const { return m_offers.Contains(type); }
    // One boost's share of the price, rounded down; 0, which is logged, when it isn't for sale.
    int GetCostOfSingleBoostOfType(account::InventoryTypeEnum type) const;

protected:
    engine::OrderedMap<account::InventoryTypeEnum, PurchasePopupSettings> m_offers;
};

class BoostPurchaseSettingsSO : public engine::Asset, public BoostPurchaseSettings {
public:
    void Describe(engine::Fields& f) override;
};

class BoostPurchaseSettingsModel : public settings::GameSettingsDataModel, public BoostPurchaseSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.boost-purchase-settings-model.v1"; }
    // Takes out the offers that state neither price nor goods, cost nothing or don't bring the boost. What the others don't state stays.
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<account::InventoryTypeEnum, JsonPurchasePopupSettings> m_settingsDict;
};

class BoostPurchaseSettingsProviderService
    : public settings::OverrideableSettingsProvider<BoostPurchaseSettings, BoostPurchaseSettingsSO, BoostPurchaseSettingsModel>,
      public framework::IService {
public:
    using OverrideableSettingsProvider::OverrideableSettingsProvider;
};

}  // namespace inventory
