#pragma once

#include <deque>

#include "rules/shop/game_ad_service.h"

namespace shop {

// Loads a placement's advert when the placement has become ready, and the next after one was watched; one placement a frame.
class GameAdCachingService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    explicit GameAdCachingService(GameAdService& gameAdService);

    void Update() override;

private:
    void CacheAdPlacement(const std::string& placementId) { m_requestedAdPlacementIds.push_back(placementId); }
    void OnAdCompleted(const std::string& placementId, bool success);

    GameAdService& m_gameAdService;
    std::deque<std::string> m_requestedAdPlacementIds;
};

}  // namespace shop
