#include "rules/inventory/transaction_settings.h"

#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"

namespace inventory {

namespace {

const engine::Registered<ExtraMovesItem> s_extraMovesItem;

struct ItemOfAKind : account::JsonInventoryItem {
    std::string Type;

    void Describe(engine::Fields& f) {
        JsonInventoryItem::Describe(f);
        f("Type", Type);
    }
};

struct TransactionItemsForm {
    static constexpr std::string_view k_inventoryItem = "Quorvel.Game.JsonInventoryItem";
    static constexpr std::string_view k_extraMovesItem = "Quorvel.Game.JsonExtraMovesItem";

    static void Read(std::optional<engine::List<ItemPtr>>& target, const engine::Value& from, engine::DataReader& reader) {
        target.reset();
        if (from.IsNull()) return;
        target.emplace();
        for (const engine::Value& entry : from.AsArray()) {
            const engine::DataReader::Place place(reader, target->size());
            ItemOfAKind item;
            engine::DataForm<ItemOfAKind>::Read(item, entry, reader);
            if (item.Type == k_inventoryItem) {
                target->Add(std::make_shared<account::InventoryItem>(CountedItem(item)));
            } else if (item.Type == k_extraMovesItem) {
                target->Add(std::make_shared<ExtraMovesItem>(item.Amount));
            } else {
                reader.Fail("Could not convert `" + item.Type + "` to type of JsonItemBase");
            }
        }
    }
    static engine::Value Write(const std::optional<engine::List<ItemPtr>>& source, engine::FieldStyle style) {
        if (!source) return {};
        engine::Value::Array entries;
        for (const ItemPtr& item : *source) {
            entries.push_back(engine::WriteMembers(*item, style));
            entries.back().Set("Type", dynamic_cast<const ExtraMovesItem*>(item.get()) ? k_extraMovesItem : k_inventoryItem);
        }
        return entries;
    }
};

}  // namespace

account::InventoryItem CountedItem(const account::JsonInventoryItem& item) {
    return account::InventoryItem(item.InventoryType, item.Amount);
}

void TransactionSettings::Describe(engine::Fields& f) { f("Cost", Cost)("Items", Items); }

std::optional<TransactionSettings> JsonTransactionSettings::ToSettings(const TransactionSettings& usual) const {
    if (!TransactionCost && !TransactionItems) return std::nullopt;
    return TransactionSettings{TransactionCost ? CountedItem(*TransactionCost) : usual.Cost, TransactionItems.value_or(usual.Items)};
}

void JsonTransactionSettings::Describe(engine::Fields& f) {
    f("TransactionCost", TransactionCost);
    f("TransactionItems", TransactionItems, engine::TypeOf<std::optional<engine::List<ItemPtr>>, TransactionItemsForm>());
}

}  // namespace inventory
