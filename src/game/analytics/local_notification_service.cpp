#include "game/analytics/local_notification_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace analytics {

static const engine::Registered<LocalNotificationServiceSettings> s_settings;

void LocalNotificationServiceSettings::Describe(engine::Fields& f) {
    f("Enable", Enable)("MinTimeFromAppBackgroundSeconds", MinTimeFromAppBackgroundSeconds);
    f("MinTimeBetweenNotificationsSeconds", MinTimeBetweenNotificationsSeconds);
}

LocalNotificationService::LocalNotificationService(ILocalNotificationPlatform& platform, const engine::IDeviceClock& clock,
                                                   std::shared_ptr<const LocalNotificationServiceSettings> settings)
    : m_platform(platform), m_clock(clock), m_settings(std::move(settings)) {
    LocalNotificationService::AppGainedFocus();
}

void LocalNotificationService::AppGainedFocus() {
    m_platform.DismissAllDisplayedNotifications();
    m_platform.CancelAllScheduledNotifications();
}

void LocalNotificationService::AppLostFocus() {
    if (!m_settings->Enable) return;
    for (const LocalNotification& notification : KeepApart(CollectNotifications())) m_platform.ScheduleNotification(notification);
}

engine::List<LocalNotification> LocalNotificationService::CollectNotifications() const {
    const engine::DateTime earliest =
        m_clock.UtcNow() + m_clock.UtcOffset() + engine::TimeSpan::Seconds(m_settings->MinTimeFromAppBackgroundSeconds);
    engine::List<LocalNotification> all;
    const auto add = [&](LocalNotification notification) {
        const int count = notification.RepeatInterval > engine::TimeSpan() ? notification.RepetitionCount : 0;
        for (int i = 0; i <= count; ++i) {
            if (notification.DeliveryTime >= earliest) all.Add(notification);
            notification.DeliveryTime = notification.DeliveryTime + notification.RepeatInterval;
        }
    };
    for (INotificationBuilder* builder : m_notificationBuilders) {
        engine::Guarded("BuildNotifications", [&] {
            for (const LocalNotification& notification : builder->BuildNotifications()) add(notification);
        });
    }
    std::stable_sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a.DeliveryTime < b.DeliveryTime; });
    return all;
}

engine::List<LocalNotification> LocalNotificationService::KeepApart(const engine::List<LocalNotification>& notifications) const {
    const auto apart = engine::TimeSpan::Seconds(m_settings->MinTimeBetweenNotificationsSeconds);
    engine::List<LocalNotification> kept;
    for (const LocalNotification& notification : notifications) {
        if (kept.empty() || notification.DeliveryTime - kept.back().DeliveryTime >= apart) {
            kept.Add(notification);
        } else if (notification.QueuePriority > kept.back().QueuePriority) {
            kept.back() = notification;
        }
    }
    return kept;
}

}  // namespace analytics
