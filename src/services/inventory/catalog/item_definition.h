#pragma once

#include "engine/base/ref.h"
#include "services/inventory/catalog/modules.h"
#include "services/inventory/catalog/typed_list_form.h"

namespace inventory {

// One kind of item, with its rules.
class ItemDefinition {
public:
    using ModuleList = engine::List<std::shared_ptr<BaseModule>>;

    ItemDefinition() = default;
    // Throws when more than one of the modules modifies the quantity; so does reading such a definition.
    ItemDefinition(std::string id, ModuleList modules);

    std::string ID;
    int InitialAllocation = 0;  // what a new player gets

    const ModuleList& Modules() const { return m_modules; }
    template <class T>
    engine::List<const T*> GetModules() const {
        return EntriesOfType<const T>(m_modules);
    }
    template <class T>
    engine::Maybe<const T> GetModule() const {
        const auto modules = GetModules<T>();
        return modules.empty() ? nullptr : modules.front();
    }
    std::optional<int> MinValue() const;
    std::optional<int> MaxValue() const;
    engine::Maybe<const ComponentViewModule> ComponentView() const { return GetModule<ComponentViewModule>(); }
    engine::Maybe<const AccumulationModule> Accumulation() const { return GetModule<AccumulationModule>(); }

    // The objections of the item's modules to the change; empty when it is allowed.
    engine::List<std::string> ValidateAmountChange(int originalValue, int change) const;
    // Sets a new instance up; true when a module has changed it.
    bool InitializeItem(ItemInstance& item) const;
    void EnsureQuantityConstraints(ItemInstance& item) const;
    int GetModifiedQuantity(ItemInstance& item) const;
    void OnRawQuantitySet(ItemInstance& item, int oldRawQuantity) const;

    void Describe(engine::Fields& f);

private:
    void CheckModules() const;

    ModuleList m_modules;
};

// All items that there are.
struct CatalogState {
    engine::List<ItemDefinition> DefinitionList;
    bool WasTampered = false;  // only for this run: it isn't stored with the catalog

    engine::Maybe<const ItemDefinition> Find(std::string_view id) const;
    void Describe(engine::Fields& f);
};

using CatalogStatePtr = std::shared_ptr<CatalogState>;

}  // namespace inventory
