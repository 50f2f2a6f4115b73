/*
 * Passes channels and notifications on to the phone's notification centre, and remembers which
 * channel ids it has registered. That set decides whether a channel is new and which ones are
 * deleted later. Notifications are not remembered: the centre's id for one is written into the
 * caller's own object.
 */
#include "services/analytics/notifications/local_notification_platform.h"

#include "services/analytics/notifications/notification_centre.h"

namespace analytics {

void AndroidLocalNotificationPlatform::AddNotificationChannel(const NotificationChannel& channel) {
    // Add is true only for a new id, so a second channel with a known id changes nothing, even if
    // its other settings differ.
    if (m_registeredNotificationChannels.Add(channel.Id)) m_centre.RegisterChannel(channel);
}

void AndroidLocalNotificationPlatform::RemoveAllNotificationChannels() {
    for (const std::string& id : m_registeredNotificationChannels) m_centre.DeleteChannel(id);
    m_registeredNotificationChannels.Clear();
}

void AndroidLocalNotificationPlatform::ScheduleNotification(LocalNotification& notification) {
    const auto choose = [this](const std::string& usual, const std::string& fallback) {
        // Title and body choose separately: at level 22 a fallback title is used, while an empty
        // fallback body leaves the usual body. At level 23 both are the usual ones.
        return UseFallback() && !fallback.empty() ? fallback : usual;
    };
    const INotificationCentre::Record record{.title = choose(notification.Title, notification.FallbackTitle),
                                             .text = choose(notification.Body, notification.FallbackBody),
                                             .fireTime = notification.DeliveryTime,
                                             .smallIcon = notification.SmallIcon,
                                             .largeIcon = notification.LargeIcon,
                                             .intentData = notification.Payload};
    // Without an id the choice is left to the centre. As its answer is stored, scheduling the same
    // object again sends that id along.
    const bool hasId = notification.Id != LocalNotification::k_noId;
    notification.Id = m_centre.Send(record, notification.Channel, hasId ? std::optional(notification.Id) : std::nullopt);
}

void AndroidLocalNotificationPlatform::CancelAllScheduledNotifications() { m_centre.CancelAllScheduled(); }

void AndroidLocalNotificationPlatform::DismissAllDisplayedNotifications() { m_centre.CancelAllDisplayed(); }

std::string AndroidLocalNotificationPlatform::GetStartupNotificationPayload() const { return m_centre.LastIntentData(); }

bool AndroidLocalNotificationPlatform::UseFallback() const {
    constexpr int k_firstLevelWithFullTexts = 23;
    return m_centre.SystemApiLevel() < k_firstLevelWithFullTexts;
}

}  // namespace analytics
