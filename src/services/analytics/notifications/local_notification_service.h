#pragma once

#include "engine/app/device_clock.h"
#include "kit/foundation/service_manager.h"
#include "kit/foundation/utils/date_time_utils.h"
#include "services/analytics/notifications/local_notification_platform.h"

namespace analytics {

using foundation::DayOfWeek;

// Hours in which the player is left in peace. The days may wrap over the weekend and the hours over midnight.
struct QuietTimeBucketSettings {
    std::string Name;
    bool Enable = false;
    DayOfWeek StartDayOfWeek{}, EndDayOfWeek{};
    engine::TimeSpan StartTimeOfDay, EndTimeOfDay;  // the end is not part of it
    int PostponementQueueMaxSize = 0;               // how many notifications come when the quiet time is over
    int PostponementCooldownInSeconds = 0;          // the time between two of these

    bool IsValid() const { return !Name.empty(); }
    bool Covers(engine::DateTime time) const;
    engine::DateTime EndAfter(engine::DateTime time) const;
};

// Schedules the phone's notifications: whenever the player leaves the app, it asks all builders what he should be told. When he
// comes back, it removes all notifications, shown or not. All its times are the phone's own.
class LocalNotificationService : public foundation::IService {
public:
    // Without a platform the service refuses everything. What the last run has scheduled stands until `OnForeground`.
    LocalNotificationService(engine::Maybe<LocalNotificationPlatform> platform, const engine::IDeviceClock& clock);

    bool Enable = true;
    bool PrintDebug = false;
    engine::TimeSpan MinTimeFromAppBackground;
    engine::TimeSpan MinTimeBetweenNotifications;

    bool Initialized() const { return static_cast<bool>(m_platform); }
    const engine::IDeviceClock& Clock() const { return m_clock; }
    engine::DateTime LocalNow() const { return LocalTimeIn({}); }
    // The time that the phone's clock will show after the span.
    engine::DateTime LocalTimeIn(engine::TimeSpan span) const {
        const engine::DateTime utc = m_clock.UtcNow() + span;
        return utc + m_clock.UtcOffsetAt(utc);
    }

    // Whoever adds a builder keeps it alive.
    void AddFactory(INotificationBuilder& builder);
    void RemoveFactory(INotificationBuilder& builder);
    void AddNotificationChannel(const NotificationChannel& channel);
    void RemoveAllNotificationChannels();
    void AddQuietTimeBucket(const QuietTimeBucketSettings& bucket);
    void RemoveAllQuietTimeBuckets() { m_quietTimeBuckets.clear(); }
    // When a notification that is due at this time is shown, if it may be postponed: at the end of the quiet time, should it fall
    // into one.
    engine::DateTime PostponedTime(engine::DateTime time) const;

    // Makes a notification that is due now.
    LocalNotification CreateNotification(std::string channelId) const {
        return {.Channel = std::move(channelId), .DeliveryTime = LocalNow()};
    }
    void ScheduleNotification(LocalNotification& notification);
    // The payload of the notification that opened the app; empty when none did.
    std::string GetStartupNotificationPayload() const { return m_platform ? m_platform->GetStartupNotificationPayload() : ""; }

    // Called when the app is left: schedules the notifications of all builders. If one builder throws, nothing is scheduled.
    void OnBackground();
    void OnForeground();

private:
    using Notifications = engine::List<LocalNotification>;

    engine::Maybe<const QuietTimeBucketSettings> QuietTimeAt(engine::DateTime time) const;
    Notifications CollectNotifications() const;
    Notifications RespectQuietTimes(const Notifications& notifications) const;
    // Sorts the notifications by their times. Of two that are too close the earlier one stays, unless the later one is more important.
    Notifications CleanUp(Notifications notifications) const;

    const engine::Maybe<LocalNotificationPlatform> m_platform;
    const engine::IDeviceClock& m_clock;
    engine::List<INotificationBuilder*> m_notificationBuilders;
    engine::List<QuietTimeBucketSettings> m_quietTimeBuckets;
};

}  // namespace analytics
