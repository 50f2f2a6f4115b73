#pragma once

#include "rules/analytics/notices/notice.h"
#include "rules/shop/shop_items.h"

namespace notices {

// The parameters of a notice that mean something to the game.
struct NoticeUtils {
    static constexpr const char* k_placement = "world";  // the place of the notices that the game shows
    // A gift's parameter: behind this prefix stands an inventory type, and the value is the amount.
    static constexpr std::string_view k_awardParameterPrefix = "award_";
    // A link's parameter: behind this prefix stands the link's id, and the value is the address.
    static constexpr std::string_view k_linkParameterPrefix = "link_";

    static engine::List<inventory::ItemPtr> CreateItemsFromNoticeParameters(const analytics::Notice& notice);
    static std::shared_ptr<shop::BundleShopItemWithPromoPlayExtra> ConvertItemListToShopItem(const engine::List<inventory::ItemPtr>& items);
};

struct NoticeFlowHelpers {
    static constexpr const char* k_skipRewardCeremonyParameter = "skip_reward_ceremony";

    static bool SkipNoticeRewardCeremony(const analytics::Notice& notice) {
        return notice.Parameters.Contains(k_skipRewardCeremonyParameter);
    }
};

}  // namespace notices
