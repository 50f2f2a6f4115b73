#include "services/inventory/inventory_models.h"

#include <set>

#include "engine/data/fields.h"
#include "kit/foundation/records/lenient_list.h"

namespace inventory {

namespace {

// Reads a quantity. The backend sometimes writes numbers as texts, and may count higher than an int.
struct QuantityForm : engine::DataForm<int> {
    static void Read(int& target, const engine::Value& from, engine::DataReader&) {
        target = engine::Saturated(from.IsText() ? engine::ParseJson(from.AsText()).AsInteger() : from.AsInteger());
    }
};

// Reads the items. One that can't be read, or is listed twice, is left out: an error here would keep the whole game from being
// sent.
struct ItemsForm : foundation::LenientListForm<std::vector<InventoryModel::Item>> {
    static void Read(std::vector<InventoryModel::Item>& target, const engine::Value& from, engine::DataReader& reader) {
        LenientListForm::Read(target, from, reader);
        std::set<std::string> ids;
        std::erase_if(target, [&](const InventoryModel::Item& item) { return !ids.insert(item.itemId).second; });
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
    f("item-id", itemId)("quantity", quantity, engine::TypeOf<int, QuantityForm>())("accumulation-timer-start", accumulationTimerStart,
                                                                                    engine::FieldStyle::OmitNull);
}

void InventoryModel::Describe(engine::Fields& f) { f("version", version)("items", items, engine::TypeOf<std::vector<Item>, ItemsForm>()); }

void InventoryVersionModel::Describe(engine::Fields& f) { f("version", version); }

void InventoryRequestModel::Describe(engine::Fields& f) { f("version", version)("items", items); }

}  // namespace inventory
