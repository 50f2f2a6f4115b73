#include "rules/account/rewards/weighted_rewards.h"

#include "rules/account/rewards/given_type_form.h"

namespace account {

inventory::ItemPtr JsonInventoryItem::ToItem() const {
    if (IsUnlimited) return std::make_shared<TimedInventoryItem>(InventoryType, Amount);
    return std::make_shared<InventoryItem>(InventoryType, Amount);
}

void JsonInventoryItem::Describe(engine::Fields& f) {
    f("InventoryType", InventoryType, engine::TypeOf<InventoryTypeEnum, GivenTypeForm>(), engine::FieldStyle::ByName);
    f("Amount", Amount)("IsUnlimited", IsUnlimited);
}

engine::List<inventory::ItemPtr> WeightedJsonInventoryItems::Items() const {
    engine::List<inventory::ItemPtr> items;
    for (const JsonInventoryItem& item : m_items) items.Add(item.ToItem());
    return items;
}

void WeightedJsonInventoryItems::Describe(engine::Fields& f) { f("Weight", m_weight)("Items", m_items); }

void WeightedJsonInventoryItemCollection::Describe(engine::Fields& f) {
    f("WeightedJsonInventoryItems", static_cast<WeightedItemCollection&>(*this));
}

}  // namespace account
