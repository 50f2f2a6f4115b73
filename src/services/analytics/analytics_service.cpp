/*
 * Makes the analytics providers that the settings name and sends them events along with fresh user
 * properties. AnalyticsSettingsProvider keeps the latest settings, and Initialise turns factories
 * into registered providers, so the factories have to be set before it. SendEvent works out a rate
 * for each provider that supports the event and leaves the final choice to AnalyticsManager.
 */
#include "services/analytics/analytics_service.h"

#include "services/settings/iremote_settings_service.h"

namespace analytics {

AnalyticsSettingsProvider::AnalyticsSettingsProvider(settings::IRemoteSettingsService& remoteSettingsService)
    : m_remoteSettingsService(remoteSettingsService) {
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &AnalyticsSettingsProvider::OnRemoteSettingsUpdated);
    OnRemoteSettingsUpdated();
}

void AnalyticsSettingsProvider::OnRemoteSettingsUpdated() {
    // Without a model the previous settings stay, at first the default ones.
    if (auto model = m_remoteSettingsService.TryGetDataModelCopy<analytics::AnalyticsSettingsModel>()) m_model = std::move(*model);
}

bool AnalyticsService::TrySetProviderFactory(AnalyticsProviderType providerType, AnalyticProviderFactory factory) {
    return m_providerFactories.TryAdd(providerType, std::move(factory));
}

void AnalyticsService::Initialise() {
    EnsureProfileSamplingRate();
    // The sampling value is ensured before this check, so a repeated call still serves a newly
    // loaded account. Providers that later settings name are not made in this run.
    if (std::exchange(m_isInitialised, true)) return;
    for (const auto& [type, configuration] : m_settingsProvider.AnalyticsSettingsModel().Providers) {
        const AnalyticProviderFactory* const factory = m_providerFactories.Find(type);
        if (!factory) continue;
        m_analyticsManager.RegisterProvider(type, factory->Create());
        m_registeredProviders.Add(type);
    }
}

void AnalyticsService::EnsureProfileSamplingRate() {
    if (m_sessionModel.ProfileSamplingRate() <= 0) m_sessionModel.GenerateProfileSamplingRate();
}

void AnalyticsService::SendEvent(const EventBase& analyticEvent) {
    if (m_registeredProviders.empty()) return;
    // An account that was loaded after the start may have no sampling value yet. With the value 0 every provider would get every
    // event, blacklisted ones too.
    EnsureProfileSamplingRate();
    m_userPropertiesProvider.RefreshProperties();
    m_analyticsManager.SetUserProperties(m_userPropertiesProvider.UserProperties());
    for (const AnalyticsProviderType type : m_registeredProviders) {
        if (!m_providerFactories.At(type).IsSupported(analyticEvent)) continue;
        m_analyticsManager.SetSamplingRate(type, analyticEvent.Name,
                                           static_cast<float>(GetSamplingRateForAnalyticEvent(type, analyticEvent.Name)));
    }
    // All providers are measured against the player's one value; without it the manager would draw
    // a new one for each.
    m_analyticsManager.ProfileSamplingRandomOverride = m_sessionModel.ProfileSamplingRate();
    m_analyticsManager.SendEvent(analyticEvent);
}

int AnalyticsService::GetSamplingRateForAnalyticEvent(AnalyticsProviderType type, const std::string& eventName) const {
    const AnalyticsSettingsModel& model = m_settingsProvider.AnalyticsSettingsModel();
    const ProviderConfiguration* const configuration = model.Providers.Find(type);
    if (!configuration) return 0;
    // The blacklist goes first and beats a rate: a blacklisted event with a rate of 50 gives -1,
    // which SetSamplingRate stores as 0. The blacklist is the provider's own, while the rates go
    // by event name for all providers.
    if (configuration->EventsBlacklist.Contains(eventName)) return IgnoredSamplingRate;
    const int* const rate = model.SamplingRates.Find(eventName);
    return rate ? *rate : DefaultSamplingRate;
}

}  // namespace analytics
