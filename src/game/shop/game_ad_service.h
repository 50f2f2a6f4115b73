#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/base/ref.h"
#include "kit/foundation/account/account_service.h"
#include "kit/framework/services/service.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/time_provider.h"

namespace account {
class GameAccount;
using GameAccountProvider = foundation::AccountService<GameAccount>;
}  // namespace account

namespace shop {

// Where the game offers something for watching an advert, and why it was watched.
struct AdPlacements {
    static constexpr const char* PlayOn = "PlayOn";
    static constexpr const char* RetryWithBoost = "RetryWithBoost";
};
struct AdWatchContexts {
    static constexpr const char* RetryWithBoost = "RetryWithBoost";
};

// Who brings the adverts.
class IRewardedAds {
public:
    virtual ~IRewardedAds() = default;
    virtual bool IsReady(const std::string& placementId) const = 0;
    // Calls back once, with whether the player has seen it to its end.
    virtual void Show(const std::string& placementId, std::function<void(bool)> onCompleted) = 0;
};

// The player could have watched an advert here.
struct AdOpportunitySignal {
    std::string placementId;
};

// Adverts that the player watches for a reward; the account remembers them. Until somebody brings them no placement is ready,
// and nothing offers one.
class GameAdService : public engine::Living, public framework::IService {
public:
    GameAdService(const framework::SignalService& signals, account::GameAccountProvider& gameAccountService,
                  const framework::ITimeProvider& timeProvider)
        : m_signals(signals), m_gameAccountService(gameAccountService), m_timeProvider(timeProvider) {}

    void SetRewardedAds(engine::Maybe<IRewardedAds> ads) { m_ads = ads; }

    bool IsPlacementReady(const std::string& placementId) const { return m_ads && m_ads->IsReady(placementId); }

    // Once each time that the placement has become ready.
    void TryFireAdOpportunityEventForPlacement(const std::string& placementId) {
        if (IsPlacementReady(placementId) && m_firedOpportunities.insert(placementId).second)
            m_signals.Fire(AdOpportunitySignal{placementId});
    }

    // False when there is no advert; then nobody is called.
    bool TryRequestAndShowRewardedAd(const std::string& placementId, std::function<void(bool)> onCompleted);

private:
    const framework::SignalService& m_signals;
    account::GameAccountProvider& m_gameAccountService;
    const framework::ITimeProvider& m_timeProvider;
    engine::Maybe<IRewardedAds> m_ads;
    std::set<std::string> m_firedOpportunities;
};

}  // namespace shop
