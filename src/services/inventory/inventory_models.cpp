#include "services/inventory/inventory_models.h"

#include "engine/data/fields.h"

namespace inventory {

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

void InventoryModel::Describe(engine::Fields& f) { f("version", version)("items", items); }

void InventoryVersionModel::Describe(engine::Fields& f) { f("version", version); }

void InventoryRequestModel::Describe(engine::Fields& f) { f("version", version)("items", items); }

}  // namespace inventory
