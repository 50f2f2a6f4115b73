#pragma once

#include "services/analytics/providers/attribution_platform_provider.h"
#include "services/backend/core/contracts.h"

namespace engine {
class Preferences;
}

namespace analytics {

// Tells marketing of the events that are marked for it, all values as texts, and brings in the links that it sends out.
class AttributionAdapter : public engine::Living,
                           public AnalyticsProvider,
                           public backend::IUserIdEventConsumer,
                           public IAdRevenueTrackingProvider,
                           public IConsentDependentProvider,
                           public IChildAwareProvider,
                           public IManualConsentProvider,
                           public IDeepLinkProvider {
public:
    explicit AttributionAdapter(std::unique_ptr<AttributionPlatformProvider> platformProvider);

    // Each of these two works only once; later calls do nothing.
    void Initialise();
    void PostConsentInitialise() override;

    // Sends an event with the user properties, where it has no parameter of their name.
    void SendEvent(const EventBase& e) override;
    void SetUserProperties(const Properties& properties) override { m_userProperties = TransformProperties(properties); }
    void TrackAdRevenue(const AdRevenue& revenue) override { m_platformProvider->TrackAdRevenue(revenue); }
    void OnUserIdChanged(const std::string& userId, backend::UserIdEventType) override;

    void GdprOptOut(bool value) override { SetGdprConsentFlags(!value, !value); }
    void SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) override;
    void SetNoGdprConsentFlags() override { m_platformProvider->SetNoGdprConsentFlags(); }
    void SetUserIsChild() override { m_platformProvider->SetUserIsChild(); }

    void AddDeepLinkListener(engine::Listener<const Properties&> listener) override;

    static TextProperties TransformProperties(const Properties& properties);

private:
    void OnDeepLink(const Properties& payload);

    const std::unique_ptr<AttributionPlatformProvider> m_platformProvider;
    TextProperties m_userProperties;
    engine::Listeners<const Properties&> m_onDeepLinkingReceived;
    std::optional<Properties> m_cachedDeepLink;
};

// Remembers whether the game was installed and opened before. Each function returns false at its first call, and true from then on:
// the first function on this device, the second in this run.
class AttributionLatches {
public:
    explicit AttributionLatches(engine::Preferences& preferences) : m_preferences(preferences) {}

    bool CheckAndLatchInstalledFlag();
    bool CheckAndLatchOpenedFlag() { return std::exchange(m_isOpened, true); }

private:
    engine::Preferences& m_preferences;
    bool m_isOpened = false;
};

}  // namespace analytics
