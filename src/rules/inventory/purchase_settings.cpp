#include "rules/inventory/purchase_settings.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace inventory {

using account::InventoryTypeEnum;

static const engine::Registered<BoostPurchaseSettingsSO> s_boostPurchaseSettings;

void PurchasePopupSettings::Describe(engine::Fields& f) {
    f("TitleTextKey", TitleTextKey)("MessageTextKey", MessageTextKey)("TransactionSettings", TransactionSettings);
}

void JsonPurchasePopupSettings::Describe(engine::Fields& f) {
    f("Settings", Settings)("TitleTextKey", TitleTextKey)("MessageTextKey", MessageTextKey);
}

void BoostPurchaseSettingsSO::Describe(engine::Fields& f) { f("BoostPurchaseSettings", m_offers); }

void BoostPurchaseSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SettingsDict", m_settingsDict);
}

void BoostPurchaseSettingsModel::OnPostDeserialisation() {
    for (const auto& [type, stated] : m_settingsDict) {
        const PurchasePopupSettings usual = m_offers[type];
        const auto transaction = stated.Settings.ToSettings(usual.TransactionSettings);
        if (transaction && transaction->Cost.Amount() > 0 && account::InventoryUtils::Count(transaction->Items, type) > 0) {
            m_offers.Set(type, {stated.TitleTextKey.value_or(usual.TitleTextKey), stated.MessageTextKey.value_or(usual.MessageTextKey),
                                *transaction});
        } else {
            m_offers.Remove(type);
        }
    }
}

std::optional<PurchasePopupSettings> BoostPurchaseSettings::TryGetPurchasePopupSettingsForInventoryType(InventoryTypeEnum type) const {
    const PurchasePopupSettings* offer = m_offers.Find(type);
    return offer ? std::optional(*offer) : std::nullopt;
}

int BoostPurchaseSettings::GetCostOfSingleBoostOfType(InventoryTypeEnum type) const {
    const auto settings = TryGetPurchasePopupSettingsForInventoryType(type);
    const int count = settings ? account::InventoryUtils::Count(settings->TransactionSettings.Items, type) : 0;
    if (count != 0) return settings->TransactionSettings.Cost.Amount() / count;
    engine::WriteLog(engine::LogLevel::Error, "Failed to retrieve currency cost of " + engine::EnumName(type));
    return 0;
}

}  // namespace inventory
