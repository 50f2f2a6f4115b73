/*
 * Reads the gifts out of a notice's parameters as inventory items, and turns a list of items into
 * a shop bundle with one payout for each item.
 */
#include "game/notices/notice_utils.h"

#include "engine/base/enum_names.h"
#include "rules/account/game_account.h"

namespace notices {

engine::List<inventory::ItemPtr> NoticeUtils::CreateItemsFromNoticeParameters(const analytics::Notice& notice) {
    const auto& types = engine::EnumValues<account::InventoryTypeEnum>();
    engine::List<inventory::ItemPtr> items;
    for (const auto& [name, value] : notice.Parameters) {
        if (!name.starts_with(k_awardParameterPrefix)) continue;
        const auto type = engine::ParseEnum<account::InventoryTypeEnum>(name.substr(k_awardParameterPrefix.size()));
        const auto amount = engine::ParseInt(value);
        // A parameter whose type or amount can't be parsed, or whose type isn't among the enum's
        // values, is left out without a message, and the other gifts still count.
        if (type && amount && std::ranges::count(types, *type)) items.Add(std::make_shared<account::InventoryItem>(*type, *amount));
    }
    return items;
}

std::shared_ptr<shop::BundleShopItemWithPromoPlayExtra> NoticeUtils::ConvertItemListToShopItem(
    const engine::List<inventory::ItemPtr>& items) {
    shop::Bundle bundle;
    for (const inventory::ItemPtr& item : items) {
        // An item that isn't an IInventoryItem has no amount to ask for: it goes in under its
        // ItemName with quantity 0.
        const auto* const counted = dynamic_cast<const account::IInventoryItem*>(item.get());
        bundle.payouts.Add({.currency = counted ? engine::EnumName(counted->InventoryType()) : item->ItemName(),
                            .quantity = counted ? counted->Amount() : 0,
                            .timed = dynamic_cast<const account::TimedInventoryItem*>(item.get()) != nullptr});
    }
    return std::make_shared<shop::BundleShopItemWithPromoPlayExtra>(bundle, /*tickets*/ 0);
}

}  // namespace notices
