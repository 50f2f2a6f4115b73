#pragma once

#include <memory>

#include "engine/base/random.h"
#include "engine/base/ref.h"
#include "services/analytics/analytics_provider.h"
#include "services/analytics/analytics_settings_model.h"
#include "services/backend/core/contracts.h"

namespace analytics {

// Holds one provider of each type and passes everything on to those that it concerns, in the order of their registration.
// Questions go to the first that can answer. Nothing is caught.
class AnalyticsManager : public backend::IUserIdEventConsumer {
public:
    // The seed is for events that are sent without a player's sampling value: then one is drawn.
    explicit AnalyticsManager(std::uint64_t seed) : m_random(seed) {}

    // Adds a provider; it takes the place of an earlier one of its type.
    void RegisterProvider(AnalyticsProviderType type, std::shared_ptr<AnalyticsProvider> provider);
    engine::Maybe<AnalyticsProvider> GetProvider(AnalyticsProviderType type) const;

    // Sets a rate in percent. A provider gets an event only when it has a rate for it, and that is at least the sampling value.
    void SetSamplingRate(AnalyticsProviderType type, std::string_view eventName, float samplingRate);
    // The sampling value of the next event; without one it is drawn for each provider.
    std::optional<float> ProfileSamplingRandomOverride;
    float GetProfileSamplingRandom();
    bool ReadyToSendEvent(AnalyticsProviderType type, std::string_view eventName);
    void SendEvent(const EventBase& e);

    void SetUserProperties(const Properties& properties);
    void TrackAdRevenue(const AdRevenue& revenue);
    void OnUserIdChanged(const std::string& userId, backend::UserIdEventType userIdEvent) override;
    void SetDovrinBackendID(const std::string& backendId);
    void SetDovrinProfileID(const std::string& profileId);

    void PostConsentInitialise();
    void GdprOptOut(bool value);
    void SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation);
    void SetNoGdprConsentFlags();
    void SetUserIsChild();

    void GrantCollectionPermission();
    void DeclineCollectionPermission();
    bool IsCollectionPermissionPending() const;
    bool IsCollectionPermissionGranted() const;

    void AllowCachedEventUploads();
    void PreventCachedEventUploads();
    void ResetCacheUploadPermissions();
    bool IsCachedEventUploadPermitted() const;
    void EnableCachedEventAutomaticUploads();
    void DisableCachedEventAutomaticUploads();
    engine::Task<bool> TriggerCachedEventUpload();
    bool IsCachedUploadInFlight() const;
    int GetEventCacheCount() const;

private:
    template <class Capability, class... Parameters, class... Args>
    void TellAll(void (Capability::*operation)(Parameters...), const Args&... args) const;
    template <class Capability>
    Capability* First() const;
    template <class Capability, class Answer>
    Answer AskFirst(Answer (Capability::*question)() const) const;

    engine::Random m_random;
    engine::OrderedMap<AnalyticsProviderType, std::shared_ptr<AnalyticsProvider>> m_providers;
    engine::OrderedMap<AnalyticsProviderType, engine::OrderedMap<std::string, float>> m_samplingRates;
    std::string m_lastUserId;
    backend::UserIdEventType m_lastUserIdEvent = backend::UserIdEventType::None;
};

}  // namespace analytics
