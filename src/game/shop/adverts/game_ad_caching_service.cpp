#include "game/shop/adverts/game_ad_caching_service.h"

#include "kit/foundation/log_utils.h"

namespace shop {

GameAdCachingService::GameAdCachingService(GameAdService& gameAdService) : m_gameAdService(gameAdService) {
    gameAdService.OnAdNewlyAvailableDelegate.Add(this, &GameAdCachingService::CacheAdPlacement);
    gameAdService.OnAdCompletedDelegate.Add(this, &GameAdCachingService::OnAdCompleted);
}

void GameAdCachingService::OnAdCompleted(const std::string& placementId, bool success) {
    if (success) CacheAdPlacement(placementId);
}

void GameAdCachingService::Update() {
    const auto ads = m_gameAdService.AdService();
    if (m_requestedAdPlacementIds.empty() || !ads) return;
    const std::string id = m_requestedAdPlacementIds.front();
    m_requestedAdPlacementIds.pop_front();
    if (!ads->IsRequesting(id) && !ads->IsAvailable(id) && !ads->IsShowing(id)) return m_gameAdService.RequestAd(id);
    foundation::LogUtils::WarningLog(
        "GameAdService: UpdateAdCachingRequests() - Attempting to request ad placement that is already requested/available/showing `" + id +
        "`");
}

}  // namespace shop
