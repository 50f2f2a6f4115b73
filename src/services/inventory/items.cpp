/*
 * Turns items into log text, and into data and back. The members come from each item's Describe;
 * DataForm adds the "ItemType", which Write looks up in the type registry and Read uses to choose
 * the class to create.
 */
#include "services/inventory/items.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"

namespace inventory {

std::string ItemAmount::ToString() const { return fmt::format("{}:{}", ItemName(), Amount()); }

// Stores the raw field, while ToString asks the virtual Amount(): 3 with a multiplier of 2 is
// logged as 6 but stored here as 3.
void ItemAmount::Describe(engine::Fields& f) { f("Amount", m_amount); }

std::string ItemDuration::ToString() const { return fmt::format("{}:{}", ItemName(), Duration().ToText()); }

void ItemDuration::Describe(engine::Fields& f) { f("Duration", m_durationInSeconds); }

}  // namespace inventory

using engine::DataForm;

void DataForm<inventory::ItemPtr>::Read(inventory::ItemPtr& target, const Value& from, DataReader& reader) {
    target = nullptr;
    if (from.IsNull()) return;
    const Value* const type = from.Find("ItemType");
    if (!type) reader.Fail("expected an item with its \"ItemType\"");
    const auto isItem = [](const TypeEntry& found) { return found.Is<inventory::ItemBase>(); };
    const TypeEntry* const entry = type->IsText() ? TypeRegistry::Find(type->AsText(), isItem) : nullptr;
    if (!entry) return;
    target = std::dynamic_pointer_cast<inventory::ItemBase>(std::shared_ptr<Described>(entry->create()));
    Value members = from;
    // The type was read above and is no member of the item, so ReadMembers gets a copy without it.
    std::erase_if(members.AsObject(), [](const auto& member) { return member.name == "ItemType"; });
    ReadMembers(*target, members, reader);
}

engine::Value DataForm<inventory::ItemPtr>::Write(const inventory::ItemPtr& source, FieldStyle style) {
    if (!source) return {};
    const inventory::ItemBase& item = *source;
    // Through the reference, typeid gives the item's actual class rather than ItemBase.
    const TypeEntry* const entry = TypeRegistry::Find(typeid(item));
    Value written = WriteMembers(item, style);
    if (entry) written.Set("ItemType", entry->shortName);
    return written;
}
