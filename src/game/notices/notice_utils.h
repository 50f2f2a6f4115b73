#pragma once

#include "rules/analytics/notices/notice.h"
#include "rules/shop/shop_items.h"

namespace notices {

// The parameters of a notice that mean something to the game.
struct NoticeUtils {
    static constexpr const char* k_placement = "world";  // the place of the notices that the game shows
    // Followed by an inventory type; the parameter's value is the amount.
    static constexpr std::string_view k_awardParameterPrefix = "award_";
    // Followed by a link's id; the parameter's value is the address.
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
