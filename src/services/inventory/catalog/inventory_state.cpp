/*
 * Stores, searches and copies the list of a player's item instances. In memory the list holds
 * shared pointers, while the data holds plain items, so a form of its own converts between the
 * two. Cloning uses the same description as storing does, and so carries exactly what is stored.
 */
#include "services/inventory/catalog/inventory_state.h"

#include "kit/foundation/json.h"

namespace inventory {

namespace {

struct InstanceListForm {
    using Instances = engine::List<ItemInstancePtr>;

    static void Read(Instances& target, const engine::Value& from, engine::DataReader& reader) {
        engine::List<ItemInstance> read;
        engine::DataForm<engine::List<ItemInstance>>::Read(read, from, reader);
        // The old list is dropped only after the whole new one has been read, so an exception
        // while reading leaves it as it was.
        target.clear();
        for (ItemInstance& item : read) target.Add(std::make_shared<ItemInstance>(std::move(item)));
    }
    static engine::Value Write(const Instances& source, engine::FieldStyle style) {
        engine::Value::Array items;
        for (const auto& item : source) items.push_back(engine::DataForm<ItemInstance>::Write(*item, style));
        return items;
    }
};

}  // namespace

void InventoryState::Describe(engine::Fields& f) {
    f("ItemList", ItemList, engine::TypeOf<InstanceListForm::Instances, InstanceListForm>())("Transactions", Transactions);
}

ItemInstancePtr InventoryState::Find(std::string_view definitionID) const {
    const auto found = std::ranges::find(ItemList, definitionID, &ItemInstance::DefinitionID);
    return found == ItemList.end() ? nullptr : *found;
}

ItemInstancePtr InventoryState::Add(std::string definitionID) {
    return ItemList.emplace_back(std::make_shared<ItemInstance>(std::move(definitionID)));
}

InventoryStatePtr InventoryState::Clone() const {
    // Copying the struct would share the instances, so the copy goes through JSON, which makes new
    // ones. WasTampered isn't described and is false in the copy.
    return std::make_shared<InventoryState>(foundation::Json::Deserialize<InventoryState>(foundation::Json::Serialize(*this)));
}

}  // namespace inventory
