#pragma once

#include "game/analytics/properties/user_properties_provider.h"
#include "rules/account/game_account_provider.h"

namespace account {
class EndOfContentService;
}

namespace backend {
class GameManagerService;
}

namespace compliance {
class ITargetedAdsConsentStateProvider;
}

namespace content {
enum class ContentQuality;
}

namespace dlc {
class ContentEngineService;
}

namespace events {
class GameBrisaEventService;
}

namespace experiments {
class GameExperimentsService;
}

namespace framework {
class SceneMono;
}

namespace notifications {
class GameLocalNotificationService;
}

namespace presentation {
class GameGraphicsQualityService;
}

namespace social {
class GameSocialService;
}

namespace sweepstakes {
class SweepStakeService;
}

namespace analytics {

class ProductAnalyticsAdapter;

struct UserPropertyValueConsts {
    static constexpr const char* productName = "Parcello Match";
    static constexpr const char* brandGroup = "QX";
};

// Provides the properties of the player that go out with an event, as they are at that moment: progress, possessions, board, live
// events, device and consent. What belongs to a board keeps its last value while there is none in the scene.
class GameUserPropertiesProvider : public engine::Living, public UserPropertiesProvider {
public:
    struct Sources {
        account::GameAccountProvider& gameAccountService;
        const backend::GameManagerService& gameManagerService;
        const events::GameBrisaEventService& eventService;
        const dlc::ContentEngineService& contentEngineService;
        const experiments::GameExperimentsService& experimentsService;
        const social::GameSocialService& socialService;
        const compliance::ITargetedAdsConsentStateProvider& targetedAdsConsent;
        const account::EndOfContentService& endOfContentService;
        const presentation::GameGraphicsQualityService& graphicsQualityService;
        const notifications::GameLocalNotificationService& localNotificationService;
        engine::Maybe<ProductAnalyticsAdapter> productAnalytics;
        std::function<content::ContentQuality()> lastResolvedQuality;
        foundation::StoreVendor storeVendor;
        int deviceMemoryMegabytes;
    };

    GameUserPropertiesProvider(Setup setup, Sources sources);

    // Called later than the constructor, because the sweepstakes are made after the analytics.
    void SetSweepstakes(const sweepstakes::SweepStakeService& sweepstakes) { m_sweepstakes = sweepstakes; }

protected:
    void RefreshUserProperties() override;

private:
    void OnPlayerGone() { m_hasPlayerGone = true; }
    void OnActiveAccountChanged(account::GameAccount&);
    void RefreshProductAnalyticsUserId() const;
    void WriteSessionAndDevice();
    void WriteExperiments();
    void WriteAccount(account::GameAccount& account);
    void WriteInventory(account::GameAccount& account);
    void WriteBoard(account::GameAccount& account);

    const Sources m_sources;
    engine::Maybe<const sweepstakes::SweepStakeService> m_sweepstakes;
    // The number of properties that belong to the device and so hold for every player. They are the first ones.
    std::size_t m_countOfDevice = 0;
    bool m_hasPlayerGone = false;                     // the player has changed, but the next one's account has still to come
    engine::Ref<framework::SceneMono> m_formerScene;  // the scene of the player before, whose board doesn't count
};

}  // namespace analytics
