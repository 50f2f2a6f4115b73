#include "rules/shop/buying/payout_handlers.h"

#include "kit/foundation/log_utils.h"
#include "rules/account/rewards/reward_handler.h"

namespace shop {

engine::List<inventory::ItemPtr> ShopItemToItemBaseConverter::ConvertToPayoutItems(const ShopItem& shopItem) const {
    engine::List<inventory::ItemPtr> items;
    for (const ShopItemPayout& payout : shopItem.payouts) items.Add(Convert(payout));

    const auto* const promotional = dynamic_cast<const BundleShopItemWithPromoPlayExtra*>(&shopItem);
    if (const auto tickets = promotional ? promotional->TryGetNumberOfTokens() : std::nullopt)
        items.Add(std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::SweepStakeCurrency, *tickets));
    return items;
}

bool ShopItemPayoutHandler::TryHandleShopItemPayout(const ShopItem& shopItem, const account::RewardContextProvider& context) {
    return std::ranges::any_of(m_handlers,
                               [&](IShopItemPayoutHandler* handler) { return handler->TryHandleShopItemPayout(shopItem, context); });
}

bool GeneralShopItemPayoutHandler::TryHandleShopItemPayout(const ShopItem& shopItem, const account::RewardContextProvider& context) {
    const auto unhandled = m_rewardHandler.HandleRewards(m_shopItemToItemBaseConverter.ConvertToPayoutItems(shopItem), context);
    if (!unhandled.empty()) foundation::LogUtils::ErrorLog("Could not handle all rewards.");
    return true;
}

}  // namespace shop
