#include "game/notifications/lives_refilled_notification_builder.h"

#include "game/notifications/notification_settings_models.h"
#include "rules/account/lives/player_lives_service.h"

namespace notifications {

engine::List<analytics::LocalNotification> LivesRefilledNotificationBuilder::Build(const LocalNotificationConfigSettings& config) {
    constexpr const char* k_channel = LocalNotificationChannels::k_LivesRefilledFeatureChannelID;
    const engine::TimeSpan untilFull = m_playerLivesService.GetTimeUntilLivesFull();
    if (config.LivesRefillNotifications.empty() || untilFull < engine::TimeSpan::Seconds(1)) return {};
    return {Create(m_random.Choose(config.LivesRefillNotifications), k_channel, k_channel, untilFull)};
}

}  // namespace notifications
