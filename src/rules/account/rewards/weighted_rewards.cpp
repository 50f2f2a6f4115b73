#include "rules/account/rewards/weighted_rewards.h"

#include "rules/account/rewards/given_type_form.h"

namespace account {

namespace {

// None, or fewer, are nothing to win and no price.
struct AmountForm : engine::DataForm<int> {
    static void Read(int& target, const engine::Value& from, engine::DataReader& reader) {
        DataForm::Read(target, from, reader);
        if (target < 1) reader.Fail("expected 1 or more");
    }
};

}  // namespace

inventory::ItemPtr JsonInventoryItem::ToItem() const {
    if (IsUnlimited) return std::make_shared<TimedInventoryItem>(InventoryType, Amount);
    return std::make_shared<InventoryItem>(InventoryType, Amount);
}

void JsonInventoryItem::Describe(engine::Fields& f) {
    f("InventoryType", InventoryType, engine::TypeOf<InventoryTypeEnum, GivenTypeForm>(), engine::FieldStyle::ByName);
    f("Amount", Amount, engine::TypeOf<int, AmountForm>(), engine::FieldStyle::Required)("IsUnlimited", IsUnlimited);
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
