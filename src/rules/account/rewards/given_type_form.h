#pragma once

#include <algorithm>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "rules/account/rewards/inventory_items.h"

namespace account {

// How settings name a type that the player is to be given. One that this version of the game doesn't have is refused by its number too, as
// it is by its name.
struct GivenTypeForm : engine::DataForm<InventoryTypeEnum> {
    static void Read(InventoryTypeEnum& target, const engine::Value& from, engine::DataReader& reader) {
        DataForm::Read(target, from, reader);
        const auto& known = engine::EnumValues<InventoryTypeEnum>();
        if (std::ranges::find(known, target) == known.end()) reader.Fail("there is no such type");
    }
};

}  // namespace account
