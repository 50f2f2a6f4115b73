/*
 * Stands between the game and a consent platform: it translates vendor names, passes on the
 * player's id and tells each vendor's receiver what was decided. Initialise must finish before
 * most calls have an effect; until then queries give Unknown, false or an empty id, and only the
 * latest user id event is kept. When the platform is ready, that event is replayed first and the
 * receivers then get their first answer. Later changes come in through the provider's
 * onConsentChanged and go to the one receiver of that vendor.
 */
#include "services/analytics/compliance/consent_management_service.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace analytics {

using backend::UserIdEventType;

static const engine::Registered<ConsentManagementSettings> s_consentManagementSettings;

void ConsentManagementSettings::VendorMapping::Describe(engine::Fields& f) {
    f("humanReadable", humanReadable)("nonHumanReadable", nonHumanReadable);
}

void ConsentManagementSettings::Describe(engine::Fields& f) {
    f("vendorMap", vendorMap)("providerApiKey", providerApiKey);
    f("providerDevelopmentNoticeId", providerDevelopmentNoticeId)("providerProductionNoticeId", providerProductionNoticeId);
    f("documentationSite", documentationSite);
}

ConsentManagementService::ConsentManagementService(engine::Maybe<IConsentProvider> consentProvider,
                                                   const ConsentManagementSettings& settings,
                                                   foundation::GameManagerEnvironment environment)
    : m_consentProvider(consentProvider),
      m_providerApiKey(settings.providerApiKey),
      m_providerNoticeId(settings.ProviderNoticeId(environment)) {
    // The second map is built from the first, not from the settings, so that the two stay inverse.
    // If rows A and B share the platform id p1, the later row wins: p1 leads to B, B leads to p1,
    // and A has no entry.
    for (const auto& [name, platformId] : settings.vendorMap) m_consentMappingToHumanReadable.Set(platformId, name);
    for (const auto& [platformId, name] : m_consentMappingToHumanReadable) m_consentMappingToNonHumanReadable.Set(name, platformId);
    if (consentProvider) consentProvider->onConsentChanged.Add(this, &ConsentManagementService::OnProviderConsentChanged);
}

engine::Task<> ConsentManagementService::Initialise() {
    // Without a provider m_isReady stays false. The other methods rely on this: a check of
    // m_isReady also shows that m_consentProvider can be used.
    if (!m_consentProvider) co_return;
    co_await m_consentProvider->Initialise(m_providerApiKey, m_providerNoticeId);
    // Has to come before the replay, or OnUserIdChanged would put the id back into the cache
    // instead of sending it on. If no event was cached, the type is None and the replay does
    // nothing.
    m_isReady = true;
    OnUserIdChanged(std::exchange(m_cachedUserId, {}), std::exchange(m_cachedUserIdEventType, UserIdEventType::None));
    // The loop runs over a copy, because a receiver may register or remove receivers from inside
    // its callback.
    const auto receivers = m_receiverMap;
    for (const auto& [vendor, receiver] : receivers) receiver->OnConsentManagementReady(IsConsentGivenForVendorSet({vendor}));
}

void ConsentManagementService::RegisterReceiver(IConsentReceiver& receiver) {
    const std::string vendor = receiver.ConsentReceiverVendorId();
    m_receiverMap.Set(vendor, &receiver);
    // A receiver that comes before the platform is ready gets this call from Initialise instead.
    if (m_isReady) receiver.OnConsentManagementReady(IsConsentGivenForVendorSet({vendor}));
}

void ConsentManagementService::OnProviderConsentChanged(const std::string& platformId, bool hasConsent) {
    const std::string* const vendor = m_consentMappingToHumanReadable.Find(platformId);
    // A change is dropped if its platform id isn't in the settings or if its vendor has no
    // receiver.
    if (IConsentReceiver* const* receiver = vendor ? m_receiverMap.Find(*vendor) : nullptr) (*receiver)->OnConsentChanged(hasConsent);
}

void ConsentManagementService::ShowNoticeIfNeeded() {
    if (m_isReady) m_consentProvider->ShowNoticeIfNeeded();
}

void ConsentManagementService::ShowPreferences() {
    if (m_isReady) m_consentProvider->ShowPreferences();
}

engine::Task<> ConsentManagementService::ShowNoticeIfNeededAsync() {
    // When nothing has to be collected, the notice may not appear, and the wait below would then
    // have no end.
    if (!m_isReady || !m_consentProvider->ShouldConsentBeCollected()) co_return;
    ShowNoticeIfNeeded();
    co_await WaitUntilClosed(&ConsentManagementService::IsConsentNoticeVisible);
}

engine::Task<> ConsentManagementService::ShowPreferencesAsync() {
    if (!m_isReady) co_return;
    ShowPreferences();
    co_await WaitUntilClosed(&ConsentManagementService::IsPreferencesVisible);
}

// Waits for the screen to appear, which takes a while, and then until it is closed.
engine::Task<> ConsentManagementService::WaitUntilClosed(bool (ConsentManagementService::*isVisible)() const) {
    while (!(this->*isVisible)()) co_await engine::NextFrame();
    while ((this->*isVisible)()) co_await engine::NextFrame();
}

void ConsentManagementService::Reset() {
    if (m_isReady) m_consentProvider->Reset();
}

ConsentStatus ConsentManagementService::HasConsent() const {
    // Keeps "not asked yet" apart from a refusal; callers must handle three values, not two.
    if (!m_isReady) return ConsentStatus::Unknown;
    return m_consentProvider->HasConsent() ? ConsentStatus::Granted : ConsentStatus::Declined;
}

ConsentRequirement ConsentManagementService::ConsentRequired() const {
    if (!m_isReady) return ConsentRequirement::Unknown;
    return m_consentProvider->ConsentRequired() ? ConsentRequirement::Required : ConsentRequirement::NotRequired;
}

bool ConsentManagementService::IsConsentGivenForVendorSet(const std::vector<std::string>& vendorIds) const {
    std::vector<std::string> platformIds;
    for (const std::string& vendor : vendorIds) {
        const std::string* const platformId = m_consentMappingToNonHumanReadable.Find(vendor);
        // An unmapped vendor still takes up an entry. Asking for A and B with only A mapped sends
        // two ids, so the platform isn't asked about A alone.
        platformIds.push_back(platformId ? *platformId : "");
    }
    return m_isReady && m_consentProvider->IsConsentGivenForVendorSet(platformIds);
}

void ConsentManagementService::SetUserId(const std::string& id) {
    if (m_isReady) m_consentProvider->SetUserId(id);
}

void ConsentManagementService::ClearUserId() {
    if (m_isReady) m_consentProvider->ClearUserId();
}

void ConsentManagementService::SwitchUserId(const std::string& id) {
    // The new id is set last, so that it reaches a platform that has already dropped the former
    // player's id and answers.
    ClearUserId();
    Reset();
    SetUserId(id);
}

void ConsentManagementService::OnUserIdChanged(const std::string& id, UserIdEventType eventType) {
    if (!m_isReady) {
        // Each event overwrites the one before: after a Created and then a Switched event, only
        // the switch is replayed.
        m_cachedUserId = id;
        m_cachedUserIdEventType = eventType;
    } else if (eventType == UserIdEventType::UserIdCreated || eventType == UserIdEventType::UserIdUpdated) {
        SetUserId(id);
    } else if (eventType == UserIdEventType::UserIdSwitched) {
        SwitchUserId(id);
    }
}

void ConsentManagementService::HandleUpdate(float) {
    // Asks for the provider rather than m_isReady, so the platform is also updated while it is
    // still starting.
    if (m_consentProvider) m_consentProvider->Update();
}

}  // namespace analytics
