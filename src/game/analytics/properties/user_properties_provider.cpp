#include "game/analytics/properties/user_properties_provider.h"

#include <fmt/core.h>

#include "game/analytics/sessions/session_tracker_service.h"
#include "kit/framework/time/time_provider.h"
#include "services/analytics/providers/second_attribution_adapter.h"

namespace analytics {

UserPropertiesProvider::UserPropertiesProvider(Setup setup)
    : m_sessions(std::move(setup)),
      m_userProperties{{"user_sampling_assignment", 0}, {"flagged_qa", DefaultFlaggedQA()}, {"day", 0}, {"client_timestamp", ""}} {
    WriteAttribution({});
}

void UserPropertiesProvider::RefreshProperties() {
    RefreshUserProperties();
    if (!m_sessions.installReferral) return;
    if (const auto attribution = m_sessions.installReferral->GetAttributionData()) WriteAttribution(*attribution);
}

void UserPropertiesProvider::RefreshUserProperties() {
    const auto [year, month, day, hour, minute, second] = m_sessions.timeProvider.UtcNow().Calendar();
    m_userProperties.Set("user_sampling_assignment", m_sessions.sessionModel.ProfileSamplingRate());
    m_userProperties.Set("day", m_sessions.sessionTracker.DaysSinceFirstLaunch());
    m_userProperties.Set("client_timestamp", fmt::format("{:04}/{:02}/{:02} {:02}:{:02}:{:02}", year, month, day, hour, minute, second));
}

void UserPropertiesProvider::WriteAttribution(const InstallAttribution& attribution) {
    m_userProperties.Set("adjust_network", attribution.network);
    m_userProperties.Set("adjust_trackerToken", attribution.trackerToken);
    m_userProperties.Set("adjust_campaign", attribution.campaign);
    m_userProperties.Set("adjust_adgroup", attribution.adgroup);
    m_userProperties.Set("adjust_creative", attribution.creative);
}

}  // namespace analytics
