#include "game/inventory/purchase_settings.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace inventory {

using account::InventoryTypeEnum;

static const engine::Registered<BoostPurchaseSettingsSO> s_boostPurchaseSettings;

void TransactionSettings::Describe(engine::Fields& f) { f("Cost", Cost)("Items", Items); }
void PurchasePopupSettings::Describe(engine::Fields& f) {
    f("TitleTextKey", TitleTextKey)("MessageTextKey", MessageTextKey)("TransactionSettings", TransactionSettings);
}
void BoostPurchaseSettingsSO::Describe(engine::Fields& f) { f("BoostPurchaseSettings", m_boostPurchaseSettings); }

engine::Maybe<const PurchasePopupSettings> BoostPurchaseSettingsSO::TryGetPurchasePopupSettingsForInventoryType(
    InventoryTypeEnum type) const {
    return m_boostPurchaseSettings.Find(type);
}

int BoostPurchaseSettingsSO::GetCostOfSingleBoostOfType(InventoryTypeEnum type) const {
    const auto settings = TryGetPurchasePopupSettingsForInventoryType(type);
    const int count = settings ? account::InventoryUtils::Count(settings->TransactionSettings.Items, type) : 0;
    if (count != 0) return settings->TransactionSettings.Cost.Amount() / count;
    engine::WriteLog(engine::LogLevel::Error, "Failed to retrieve currency cost of " + engine::EnumName(type));
    return 0;
}

}  // namespace inventory
