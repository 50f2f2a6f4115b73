/*
 * Applies an item's rules by passing each question on to its modules, and finds definitions by
 * their ID. Validation gathers objections, initialization and constraints let the modules act on
 * an instance in list order, and the quantity that is read comes from at most one modifying
 * module. That limit is checked whenever a definition is built or described.
 */
#include "services/inventory/catalog/item_definition.h"

#include "services/inventory/catalog/item_instance.h"

namespace inventory {

ItemDefinition::ItemDefinition(std::string id, ModuleList modules) : ID(std::move(id)), m_modules(std::move(modules)) { CheckModules(); }

void ItemDefinition::Describe(engine::Fields& f) {
    f("ID", ID)("Modules", m_modules, TypedListForm<BaseModule, ModuleType>::Get())("InitialAllocation", InitialAllocation);
    // Reading fills the modules in through the fields above, so they can be checked only now.
    CheckModules();
}

void ItemDefinition::CheckModules() const {
    // GetModifiedQuantity asks just the first modifier; a second one would be ignored silently.
    if (std::ranges::count_if(m_modules, &BaseModule::IsQuantityModifier) > 1) {
        throw engine::DataError("More than 1 QuantityModifier modules simultaneously is not supported");
    }
}

std::optional<int> ItemDefinition::MinValue() const {
    const auto module = GetModule<MinValueModule>();
    return module ? std::optional(module->Value) : std::nullopt;
}

std::optional<int> ItemDefinition::MaxValue() const {
    const auto module = GetModule<MaxValueModule>();
    return module ? std::optional(module->Value) : std::nullopt;
}

engine::List<std::string> ItemDefinition::ValidateAmountChange(int originalValue, int change) const {
    engine::List<std::string> errors;
    for (const auto& module : m_modules) {
        // The loop goes on after a refusal, so the caller gets the objections of all modules.
        if (const auto refusal = module->ValidateChange(originalValue, change)) errors.Add("Error changing " + ID + " amount: " + *refusal);
    }
    return errors;
}

bool ItemDefinition::InitializeItem(ItemInstance& item) const {
    bool isChanged = false;
    // Unlike ||, |= still calls Initialize once the flag is true, so no module is left out.
    for (const auto& module : m_modules) isChanged |= module->Initialize(item);
    return isChanged;
}

void ItemDefinition::EnsureQuantityConstraints(ItemInstance& item) const {
    for (const auto& module : m_modules) {
        // Read again for each module, since the one before may have changed it. With a maximum of
        // 10, 15 is set to 10, while 7 isn't written at all, which also leaves a running timer
        // alone.
        const int quantity = item.Quantity();
        if (const int allowed = module->EnsureQuantityConstraints(quantity); allowed != quantity) item.SetQuantity(allowed);
    }
}

int ItemDefinition::GetModifiedQuantity(ItemInstance& item) const {
    const auto modifier = std::ranges::find_if(m_modules, &BaseModule::IsQuantityModifier);
    return modifier == m_modules.end() ? item.RawQuantity : (*modifier)->GetModifiedQuantity(item);
}

void ItemDefinition::OnRawQuantitySet(ItemInstance& item, int oldRawQuantity) const {
    for (const auto& module : m_modules) module->OnRawQuantitySet(item, oldRawQuantity);
}

engine::Maybe<const ItemDefinition> CatalogState::Find(std::string_view id) const {
    const auto found = std::ranges::find(DefinitionList, id, &ItemDefinition::ID);
    // Points into DefinitionList, so it holds only as long as the list lives and its elements stay
    // in place.
    return found == DefinitionList.end() ? nullptr : &*found;
}

void CatalogState::Describe(engine::Fields& f) { f("DefinitionList", DefinitionList); }

}  // namespace inventory
