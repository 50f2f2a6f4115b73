/*
 * Shows a rewarded advert and records a completed viewing in the account before telling the
 * caller.
 */
#include "game/shop/game_ad_service.h"

#include "game/account/game_account.h"

namespace shop {

bool GameAdService::TryRequestAndShowRewardedAd(const std::string& placementId, std::function<void(bool)> onCompleted) {
    if (!IsPlacementReady(placementId)) return false;
    // Forgetting the placement lets its opportunity signal fire again after this showing.
    m_firedOpportunities.erase(placementId);
    m_ads->Show(placementId, [this, placementId, onCompleted = std::move(onCompleted)](bool wasSeen) {
        if (wasSeen) m_gameAccountService.Account().AdvertHistory().RecordAdPlacementShown(placementId, m_timeProvider.UtcNow());
        onCompleted(wasSeen);
    });
    return true;
}

}  // namespace shop
