/*
 * Passes calls on to the registered providers and decides for each event which of them get it. An
 * operation reaches the providers whose class implements its interface, found by dynamic_cast;
 * others are passed over silently. An event needs a rate from SetSamplingRate first, which
 * SendEvent compares with the sampling value. The last change of user id is kept for providers
 * that register later.
 */
#include "services/analytics/analytics_manager.h"

#include "engine/base/waits.h"

namespace analytics {

// Parameters are deduced from the operation and Args from the values given. A single pack would
// clash where the operation takes a const reference and the value is a plain object.
template <class Capability, class... Parameters, class... Args>
void AnalyticsManager::TellAll(void (Capability::*operation)(Parameters...), const Args&... args) const {
    for (const auto& [type, provider] : m_providers) {
        if (auto* const capable = dynamic_cast<Capability*>(provider.get())) (capable->*operation)(args...);
    }
}

// The pointer is borrowed from m_providers, so it is sure to hold only until that provider is
// replaced.
template <class Capability>
Capability* AnalyticsManager::First() const {
    for (const auto& [type, provider] : m_providers) {
        if (auto* const capable = dynamic_cast<Capability*>(provider.get())) return capable;
    }
    return nullptr;
}

// Without a capable provider the answer is a value-initialised one: false for bool, 0 for int.
template <class Capability, class Answer>
Answer AnalyticsManager::AskFirst(Answer (Capability::*question)() const) const {
    const Capability* const capable = First<Capability>();
    return capable ? (capable->*question)() : Answer();
}

void AnalyticsManager::RegisterProvider(AnalyticsProviderType type, std::shared_ptr<AnalyticsProvider> provider) {
    m_providers.Set(type, provider);
    auto* const consumer = dynamic_cast<IUserIdEventConsumer*>(provider.get());
    // Only the latest event is replayed, so a late provider learns the present user but not the
    // changes before. None means that no change has come yet.
    if (consumer && m_lastUserIdEvent != backend::UserIdEventType::None) consumer->OnUserIdChanged(m_lastUserId, m_lastUserIdEvent);
}

engine::Maybe<AnalyticsProvider> AnalyticsManager::GetProvider(AnalyticsProviderType type) const {
    const auto* const provider = m_providers.Find(type);
    return provider ? provider->get() : nullptr;
}

void AnalyticsManager::SetSamplingRate(AnalyticsProviderType type, std::string_view eventName, float samplingRate) {
    // A rate of -1 is stored as 0, and 150 as 100. Against a player's value from 1 to 100, 0 lets
    // nothing through and 100 everything.
    m_samplingRates[type].Set(eventName, std::clamp(samplingRate, 0.f, 100.f));
}

float AnalyticsManager::GetProfileSamplingRandom() {
    return ProfileSamplingRandomOverride ? *ProfileSamplingRandomOverride : static_cast<float>(m_random.Unit() * 100);
}

bool AnalyticsManager::ReadyToSendEvent(AnalyticsProviderType type, std::string_view eventName) {
    // The sampling value is fetched only when a rate exists, so no random number is drawn for a
    // provider without one. With a value of 30, rates of 30 and 50 pass and 20 doesn't.
    const float* const rate = m_samplingRates[type].Find(eventName);
    return rate && *rate >= GetProfileSamplingRandom();
}

void AnalyticsManager::SendEvent(const EventBase& e) {
    for (const auto& [type, provider] : m_providers) {
        if (ReadyToSendEvent(type, e.Name)) provider->SendEvent(e);
    }
    // The override holds for one event; left in place, it would decide for the next one too.
    ProfileSamplingRandomOverride.reset();
}

void AnalyticsManager::OnUserIdChanged(const std::string& userId, backend::UserIdEventType userIdEvent) {
    m_lastUserId = userId;
    m_lastUserIdEvent = userIdEvent;
    TellAll(&IUserIdEventConsumer::OnUserIdChanged, userId, userIdEvent);
}

void AnalyticsManager::SetUserProperties(const Properties& properties) { TellAll(&AnalyticsProvider::SetUserProperties, properties); }
void AnalyticsManager::TrackAdRevenue(const AdRevenue& revenue) { TellAll(&IAdRevenueTrackingProvider::TrackAdRevenue, revenue); }
void AnalyticsManager::SetDovrinBackendID(const std::string& backendId) { TellAll(&IDovrinAnalyticsProvider::SetBackendID, backendId); }
void AnalyticsManager::SetDovrinProfileID(const std::string& profileId) { TellAll(&IDovrinAnalyticsProvider::SetProfileID, profileId); }

void AnalyticsManager::PostConsentInitialise() { TellAll(&IConsentDependentProvider::PostConsentInitialise); }
void AnalyticsManager::GdprOptOut(bool value) { TellAll(&AnalyticsProvider::GdprOptOut, value); }
void AnalyticsManager::SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) {
    TellAll(&IManualConsentProvider::SetGdprConsentFlags, hasDataUsageConsent, hasAdsPersonalisation);
}
void AnalyticsManager::SetNoGdprConsentFlags() { TellAll(&IManualConsentProvider::SetNoGdprConsentFlags); }
void AnalyticsManager::SetUserIsChild() { TellAll(&IChildAwareProvider::SetUserIsChild); }

void AnalyticsManager::GrantCollectionPermission() { TellAll(&IConsentController::GrantConsent); }
void AnalyticsManager::DeclineCollectionPermission() { TellAll(&IConsentController::DeclineConsent); }
// False can also mean that no provider is a consent controller.
bool AnalyticsManager::IsCollectionPermissionPending() const { return AskFirst(&IConsentController::IsConsentPending); }
bool AnalyticsManager::IsCollectionPermissionGranted() const { return AskFirst(&IConsentController::IsConsentGranted); }

void AnalyticsManager::AllowCachedEventUploads() { TellAll(&IConsentController::AllowUploads); }
void AnalyticsManager::PreventCachedEventUploads() { TellAll(&IConsentController::PreventUploads); }
void AnalyticsManager::ResetCacheUploadPermissions() { TellAll(&IConsentController::ResetPermissions); }
bool AnalyticsManager::IsCachedEventUploadPermitted() const { return AskFirst(&IConsentController::IsUploadPermitted); }
// Permission to upload lies with IConsentController, automatic uploads with
// ICachingAnalyticsProvider. A provider that implements just one of them hears only that half.
void AnalyticsManager::EnableCachedEventAutomaticUploads() { TellAll(&ICachingAnalyticsProvider::EnableAutomaticUploads); }
void AnalyticsManager::DisableCachedEventAutomaticUploads() { TellAll(&ICachingAnalyticsProvider::DisableAutomaticUploads); }
bool AnalyticsManager::IsCachedUploadInFlight() const { return AskFirst(&ICachingAnalyticsProvider::IsUploadInFlight); }
int AnalyticsManager::GetEventCacheCount() const { return AskFirst(&ICachingAnalyticsProvider::CachedEventCount); }

engine::Task<bool> AnalyticsManager::TriggerCachedEventUpload() {
    auto* const caching = First<ICachingAnalyticsProvider>();
    // Hands on the provider's own task; with no caching provider the answer is false at once.
    return caching ? caching->TriggerUpload() : engine::CompletedTask(false);
}

}  // namespace analytics
