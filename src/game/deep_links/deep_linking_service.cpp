/*
 * Holds one waiting link and turns a link into the flow state that opens its target. Links come
 * from the analytics provider's listener or, at initialisation, from the device's preferences;
 * both ways end in OnDeepLinkReceived, where a newer link replaces an older one. The caller takes
 * the link with ConsumePendingDeepLink and hands it to HandleDeepLink, which keeps no state of its
 * own.
 */
#include "game/deep_links/deep_linking_service.h"

#include "engine/app/preferences.h"
#include "game/deep_links/deep_link_states.h"
#include "kit/foundation/log_utils.h"
#include "services/analytics/analytics_manager.h"

namespace deep_links {

void DeepLinkingService::Initialise() {
    if (std::exchange(m_isInitialised, true)) return;
    // A provider that doesn't offer links fails the cast; the stored link is then the only source.
    if (auto* const links = dynamic_cast<analytics::IDeepLinkProvider*>(
            m_analyticsManager.GetProvider(analytics::AnalyticsProviderType::AppsFlyer).Get())) {
        links->AddDeepLinkListener({this, &DeepLinkingService::OnDeepLinkReceived});
    }
    // Read after the listener is added, so a stored link replaces one that the listener has
    // already delivered.
    if (const auto stored = LoadDeepLinkDataFromDevicePreferences()) OnDeepLinkReceived(stored->Payload);
}

DeepLinkData DeepLinkingService::ConsumePendingDeepLink() {
    if (!m_pendingDeepLink) foundation::LogUtils::ErrorLog("Attempted to consume a pending deep-link when none was present.");
    return *std::exchange(m_pendingDeepLink, std::nullopt);
}

engine::Maybe<framework::FlowState> DeepLinkingService::HandleDeepLink(const DeepLinkData& deepLinkData,
                                                                       world::WorldSceneServices& services) {
    // A payload with deep_link_value set to "FullShop" leads to the shop; one without that entry
    // gives no state.
    const analytics::PropertyValue* const target = deepLinkData.Payload.Find(k_deepLinkValue);
    return target ? NewDeepLinkState(target->ToText(), services) : nullptr;
}

std::optional<DeepLinkData> DeepLinkingService::LoadDeepLinkDataFromDevicePreferences() const {
    const std::string text = m_preferences.GetText(k_debugDeepLinkDataPrefsKey);
    if (text.empty()) return std::nullopt;
    DeepLinkData link;
    // The text is a tester's; a mistake in it must not keep the game from starting.
    const bool isReadable = engine::Guarded(k_debugDeepLinkDataPrefsKey, [&] {
        const engine::Value members = engine::ParseJson(text);
        for (const auto& [name, value] : members.AsObject()) link.Payload.Set(name, value.AsText());
    });
    // A failure halfway leaves the earlier members in the link, so it is dropped whole.
    return isReadable ? std::optional(link) : std::nullopt;
}

void DeepLinkingService::SaveDeepLinkDataToDevicePreferences(const DeepLinkData& deepLinkData) {
    engine::Value::Object members;
    // Values are written as text because loading reads each one back with AsText.
    for (const auto& [name, value] : deepLinkData.Payload) members.push_back({name, value.ToText()});
    m_preferences.Set(k_debugDeepLinkDataPrefsKey, engine::WriteJson(std::move(members)));
    m_preferences.Save();
}

}  // namespace deep_links
