/*
 * Stands between the game's events and the platform provider that it owns. On the way out, events
 * are flattened to texts and filled up with the stored user properties. On the way in, links go to
 * the listeners, or wait for the first one. The latches at the end are independent of this and
 * answer whether something has happened before.
 */
#include "services/analytics/providers/attribution_adapter.h"

#include "engine/app/preferences.h"

namespace analytics {

AttributionAdapter::AttributionAdapter(std::unique_ptr<AttributionPlatformProvider> platformProvider)
    : m_platformProvider(std::move(platformProvider)) {
    // Subscribed before the adapter can initialise the provider, so a link that arrives during the
    // start is already heard.
    m_platformProvider->OnDeepLinkingReceived.Add(this, &AttributionAdapter::OnDeepLink);
}

void AttributionAdapter::Initialise() {
    if (!m_platformProvider->IsInitialised()) m_platformProvider->Initialise();
}

void AttributionAdapter::PostConsentInitialise() {
    if (!m_platformProvider->IsPostConsentInitialised()) m_platformProvider->PostConsentInitialise();
}

TextProperties AttributionAdapter::TransformProperties(const Properties& properties) {
    TextProperties texts;
    for (const auto& [name, value] : properties) texts.Set(name, value.ToText());
    return texts;
}

void AttributionAdapter::SendEvent(const EventBase& e) {
    if (e.Attribution == Attribution::No) return;
    TextProperties values = TransformProperties(e.EventProperties);
    // TryAdd keeps what is there: with "level" 5 in the event and "level" 3 among the user
    // properties, 5 is sent.
    for (const auto& [name, text] : m_userProperties) values.TryAdd(name, text);
    m_platformProvider->SendEvent(e.Name, std::move(values), e.IapDetails);
}

// Passes the player's id on. It is empty between a sign-out and the next sign-in, and then isn't passed.
void AttributionAdapter::OnUserIdChanged(const std::string& userId, backend::UserIdEventType) {
    if (!userId.empty()) m_platformProvider->SetUserId(userId);
}

void AttributionAdapter::SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) {
    m_platformProvider->SetGdprConsentFlags(hasDataUsageConsent, hasAdsPersonalisation);
}

void AttributionAdapter::AddDeepLinkListener(engine::Listener<const Properties&> listener) {
    m_onDeepLinkingReceived.Add(listener);
    // Hands a waiting link to the first listener at once. The cache is emptied before the call, so
    // the link isn't delivered again to those who come later.
    if (const auto payload = std::exchange(m_cachedDeepLink, std::nullopt)) m_onDeepLinkingReceived(*payload);
}

void AttributionAdapter::OnDeepLink(const Properties& payload) {
    // One link is kept at most: a second that comes before any listener replaces the first. The
    // call below then reaches nobody.
    if (m_onDeepLinkingReceived.IsEmpty()) m_cachedDeepLink = payload;
    m_onDeepLinkingReceived(payload);
}

bool AttributionLatches::CheckAndLatchInstalledFlag() {
    constexpr const char* k_installedKey = "Installed";
    // The presence of the key decides, whatever its value. It is saved straight away, because the
    // answer has to hold in later runs.
    if (m_preferences.Has(k_installedKey)) return true;
    m_preferences.Set(k_installedKey, 1);
    m_preferences.Save();
    return false;
}

}  // namespace analytics
