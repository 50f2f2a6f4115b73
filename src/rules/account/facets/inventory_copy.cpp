#include "rules/account/facets/inventory_copy.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "kit/foundation/account/base_data.h"
#include "rules/account/facets/account_trackers.h"
#include "rules/account/facets/save_note.h"

namespace account {

static constexpr const char* k_copyKey = "SentInventory";

void InventoryCopy::Set(foundation::IBufferedDataProvider& data, const InventoryQuantities& quantities) {
    std::string copy;
    for (const auto& [type, quantity] : quantities) {
        if (quantity != 0 && type != InventoryTypeEnum::ClientSaveTag) copy += fmt::format("{}={} ", engine::EnumName(type), quantity);
    }
    SaveNote::Set(data, k_copyKey, copy);
}

std::optional<InventoryQuantities> InventoryCopy::TryGetLost(foundation::IBufferedDataProvider& data, int numberOfInventory) {
    const std::string copy = SaveNote::Get(data, k_copyKey);
    if (copy.empty() || numberOfInventory == NumberOfSave(data)) return std::nullopt;
    InventoryQuantities held;
    for (const InventoryTypeEnum type : engine::EnumValues<InventoryTypeEnum>()) {
        if (type != InventoryTypeEnum::ClientSaveTag) held.Set(type, 0);
    }
    for (const std::string& entry : engine::Split(copy, ' ')) {
        const std::size_t end = entry.find('=');
        const auto type = end != entry.npos ? engine::ParseEnum<InventoryTypeEnum>(entry.substr(0, end)) : std::nullopt;
        if (type) held.Set(*type, engine::ParseInt(std::string_view(entry).substr(end + 1)).value_or(0));
    }
    return held;
}

void InventoryCopy::Remove(foundation::IBufferedDataProvider& data) { data.Strings().TryRemove(k_copyKey); }

int InventoryCopy::NumberOfSave(foundation::IBufferedDataProvider& data) {
    const std::string tag = GameAccountClientSaveTag::GetTag(data).value_or("");
    return GameAccountClientSaveTag::TryGetIntegerPartFromTag(tag).value_or(0);
}

}  // namespace account
