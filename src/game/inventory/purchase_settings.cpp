#include "game/inventory/purchase_settings.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace inventory {

using account::InventoryTypeEnum;

static const engine::Registered<ExtraMovesItem> s_extraMovesItem;
static const engine::Registered<BoostPurchaseSettingsSO> s_boostPurchaseSettings;

void TransactionSettings::Describe(engine::Fields& f) { f("Cost", Cost)("Items", Items); }
ItemPtr JsonItemAmount::ToItem() const {
    if (Type == "Quorvel.Game.JsonInventoryItem") return std::make_shared<account::InventoryItem>(InventoryType, Amount);
    if (Type == "Quorvel.Game.JsonExtraMovesItem") return std::make_shared<ExtraMovesItem>(Amount);
    throw engine::DataError("Could not convert `" + Type + "` to type of JsonItemBase");
}

void JsonItemAmount::Describe(engine::Fields& f) {
    f("Type", Type);
    JsonInventoryItem::Describe(f);
}

TransactionSettings JsonTransactionSettings::ToTransactionSettings() const {
    TransactionSettings transaction{account::InventoryItem(TransactionCost.InventoryType, TransactionCost.Amount)};
    for (const JsonItemAmount& item : TransactionItems) transaction.Items.Add(item.ToItem());
    return transaction;
}

void JsonTransactionSettings::Describe(engine::Fields& f) { f("TransactionCost", TransactionCost)("TransactionItems", TransactionItems); }

void JsonPurchasePopupSettings::Describe(engine::Fields& f) {
    f("Settings", Settings)("TitleTextKey", TitleTextKey)("MessageTextKey", MessageTextKey);
}

void PurchasePopupSettings::Describe(engine::Fields& f) {
    f("TitleTextKey", TitleTextKey)("MessageTextKey", MessageTextKey)("TransactionSettings", TransactionSettings);
}
void BoostPurchaseSettingsSO::Describe(engine::Fields& f) { f("BoostPurchaseSettings", m_boostPurchaseSettings); }

engine::Maybe<const PurchasePopupSettings> BoostPurchaseSettings::TryGetPurchasePopupSettingsForInventoryType(
    InventoryTypeEnum type) const {
    return m_boostPurchaseSettings.Find(type);
}

int BoostPurchaseSettings::GetCostOfSingleBoostOfType(InventoryTypeEnum type) const {
    const auto settings = TryGetPurchasePopupSettingsForInventoryType(type);
    const int count = settings ? account::InventoryUtils::Count(settings->TransactionSettings.Items, type) : 0;
    if (count != 0) return settings->TransactionSettings.Cost.Amount() / count;
    engine::WriteLog(engine::LogLevel::Error, "Failed to retrieve currency cost of " + engine::EnumName(type));
    return 0;
}

void BoostPurchaseSettingsModel::OnPostDeserialisation() {
    m_boostPurchaseSettings.Clear();
    for (const auto& [type, offer] : SettingsDict) {
        m_boostPurchaseSettings.Set(type, {offer.TitleTextKey, offer.MessageTextKey, offer.Settings.ToTransactionSettings()});
    }
}

void BoostPurchaseSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SettingsDict", SettingsDict);
}

}  // namespace inventory
