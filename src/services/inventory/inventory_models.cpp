#include "services/inventory/inventory_models.h"

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/json.h"

namespace inventory {

namespace {

const auto s_modelsDebug = foundation::DebugManager::GetDebug<InventoryModel>();

// An item that can't be read, or stands there twice, costs only itself: without the others no game could be sent any more.
struct ReadableItemsForm : engine::DataForm<std::vector<InventoryModel::Item>> {
    static void Read(std::vector<InventoryModel::Item>& target, const engine::Value& from, engine::DataReader&) {
        target.clear();
        if (from.IsNull()) return;
        for (engine::Value each : from.AsArray()) {
            const engine::Value* const quantity = each.Find("quantity");
            if (quantity && quantity->IsInteger()) each.Set("quantity", engine::Saturated(quantity->AsInteger()));
            try {
                auto item = foundation::Json::Deserialize<InventoryModel::Item>(each);
                if (!std::ranges::count(target, item.itemId, &InventoryModel::Item::itemId)) target.push_back(std::move(item));
            } catch (const engine::DataError& error) {
                s_modelsDebug.Warn("The backend's inventory holds an item that can't be read", error);
            }
        }
    }
};

}  // namespace

void AccumulationDefinition::Describe(engine::Fields& f) { f("rate", rate); }

void InventoryDefinitionModel::Definition::Describe(engine::Fields& f) {
    constexpr auto k_optional = engine::FieldStyle::OmitNull;
    f("initial", initial)("item-id", itemId)("min-value", minValue, k_optional)("max-value", maxValue, k_optional);
    f("name", name, k_optional)("purchase-protection", purchaseProtection);
    f("component-view", componentView, k_optional)("accumulation", accumulation, k_optional);
}

void InventoryDefinitionModel::Describe(engine::Fields& f) { f("items", items); }

void InventoryModel::Item::Describe(engine::Fields& f) {
    f("item-id", itemId)("quantity", quantity)("accumulation-timer-start", accumulationTimerStart, engine::FieldStyle::OmitNull);
}

void InventoryModel::Describe(engine::Fields& f) {
    f("version", version)("items", items, engine::TypeOf<std::vector<Item>, ReadableItemsForm>());
}

void InventoryVersionModel::Describe(engine::Fields& f) { f("version", version); }

void InventoryRequestModel::Describe(engine::Fields& f) { f("version", version)("items", items); }

}  // namespace inventory
