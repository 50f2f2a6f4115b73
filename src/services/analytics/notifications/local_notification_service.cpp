/*
 * Turns what the builders want to tell the player into the notifications that the phone gets when
 * the app is left. OnBackground takes them through three steps: CollectNotifications writes out
 * the repetitions, RespectQuietTimes drops or moves what falls into a quiet time, and CleanUp
 * removes what is too early or too close to another. OnBackground cancels nothing itself, so
 * OnForeground has to come between two calls to clear the earlier batch.
 */
#include "services/analytics/notifications/local_notification_service.h"

#include "kit/foundation/debug.h"

namespace analytics {

using engine::DateTime;
using engine::TimeSpan;

static const auto s_notificationLog = foundation::DebugManager::GetDebug<LocalNotificationService>();
static constexpr const char* k_notInitialised = "LocalNotificationService is not initialised";
static constexpr const char* k_phone = "The phone's notifications";
static constexpr const char* k_builderRefused = "LocalNotificationService is not initialised or the parameter notificationBuilder is null!";

bool QuietTimeBucketSettings::Covers(DateTime time) const {
    const DayOfWeek day = foundation::DateTimeUtils::GetDayOfWeek(time);
    const TimeSpan hour = time - time.Date();
    const bool isItsDay =
        StartDayOfWeek <= EndDayOfWeek ? day >= StartDayOfWeek && day <= EndDayOfWeek : day >= StartDayOfWeek || day <= EndDayOfWeek;
    // From 22:00 to 08:00 the start is the greater, so either half is enough: 23:00 passes by the
    // first, 07:00 by the second, 08:00 by neither. With start and end equal no hour is covered.
    // The day tested is that of the time itself, so 07:00 on Saturday needs Saturday among the
    // days.
    const bool isItsHour =
        StartTimeOfDay <= EndTimeOfDay ? hour >= StartTimeOfDay && hour < EndTimeOfDay : hour >= StartTimeOfDay || hour < EndTimeOfDay;
    return Enable && isItsDay && isItsHour;
}

// For an end of 08:00, 23:00 gives 08:00 of the next day and 07:00 gives 08:00 of the same day. A
// time equal to the end comes back unchanged.
DateTime QuietTimeBucketSettings::EndAfter(DateTime time) const {
    const DateTime end = time.Date() + EndTimeOfDay;
    return time > end ? end + TimeSpan::Days(1) : end;
}

LocalNotificationService::LocalNotificationService(engine::Maybe<LocalNotificationPlatform> platform, const engine::IDeviceClock& clock)
    : m_platform(platform), m_clock(clock) {
    if (m_platform) engine::Guarded(k_phone, [this] { m_platform->DismissAllDisplayedNotifications(); });
}

void LocalNotificationService::AddFactory(INotificationBuilder& builder) {
    // Builders are compared by address, and adding one twice is refused with an error.
    if (!m_platform || m_notificationBuilders.Contains(&builder)) return s_notificationLog.Error(k_builderRefused);
    m_notificationBuilders.Add(&builder);
}

void LocalNotificationService::RemoveFactory(INotificationBuilder& builder) {
    if (!m_platform) return s_notificationLog.Error(k_builderRefused);
    m_notificationBuilders.Remove(&builder);
}

void LocalNotificationService::AddNotificationChannel(const NotificationChannel& channel) {
    if (!m_platform) return s_notificationLog.Error(k_notInitialised);
    engine::Guarded(k_phone, [&] { m_platform->AddNotificationChannel(channel); });
}

void LocalNotificationService::RemoveAllNotificationChannels() {
    if (!m_platform) return s_notificationLog.Error(k_notInitialised);
    m_platform->RemoveAllNotificationChannels();
}

void LocalNotificationService::AddQuietTimeBucket(const QuietTimeBucketSettings& bucket) {
    // A bucket without a name is left out, and nothing is logged.
    if (bucket.IsValid()) m_quietTimeBuckets.Add(bucket);
}

void LocalNotificationService::ScheduleNotification(LocalNotification& notification) {
    if (!m_platform)
        return s_notificationLog.Error("LocalNotificationService is not initialised or the parameter localNotification is null!");
    m_platform->ScheduleNotification(notification);
}

void LocalNotificationService::OnForeground() {
    if (!m_platform) return;
    engine::Guarded(k_phone, [this] {
        m_platform->DismissAllDisplayedNotifications();
        m_platform->CancelAllScheduledNotifications();
    });
}

void LocalNotificationService::OnBackground() {
    if (!m_platform || !Enable) return;
    // Quiet times come before CleanUp because postponing changes the delivery times that CleanUp
    // sorts and spaces. The list is complete before the first notification is scheduled.
    for (LocalNotification& notification : CleanUp(RespectQuietTimes(CollectNotifications()))) {
        ScheduleNotification(notification);
        if (PrintDebug) s_notificationLog.InfoFormat("\"{}\" at {}", notification.Title, notification.DeliveryTime.ToText());
    }
}

LocalNotificationService::Notifications LocalNotificationService::CollectNotifications() const {
    constexpr int k_mostRepetitions = 500;  // the number of notifications that a phone keeps for one app
    Notifications all;
    for (INotificationBuilder* builder : m_notificationBuilders) {
        for (LocalNotification notification : builder->BuildNotifications()) {
            all.Add(notification);
            // The first one is already in the list; from here the object is the mould for its
            // copies, which have no repetition and no id of their own. 10:00 with an interval of
            // one day and a count of 2 gives 10:00 on three days.
            const TimeSpan interval = std::exchange(notification.RepeatInterval, {});
            const int count = std::min(std::exchange(notification.RepetitionCount, 0), k_mostRepetitions);
            notification.Id = LocalNotification::k_noId;
            for (int copy = 0; copy < count && interval > TimeSpan(); ++copy) {
                notification.DeliveryTime = notification.DeliveryTime + interval;
                all.Add(notification);
            }
        }
    }
    return all;
}

// Moves notifications from a quiet time to its end. Only the most important ones are kept, as many as the settings say.
static void Postpone(const QuietTimeBucketSettings& bucket, engine::List<LocalNotification> waiting,
                     engine::List<LocalNotification>& into) {
    // Equal priorities keep their given order. With a size of 3, a cooldown of 60 and an end of
    // 08:00, four notifications from one night give 08:00, 08:01 and 08:02, and the last is
    // dropped.
    std::stable_sort(waiting.begin(), waiting.end(), [](const auto& a, const auto& b) { return a.QueuePriority > b.QueuePriority; });
    for (int place = 0; place < std::min(bucket.PostponementQueueMaxSize, waiting.Count()); ++place) {
        LocalNotification& notification = waiting[static_cast<std::size_t>(place)];
        const TimeSpan behindOthers = TimeSpan::Seconds(static_cast<double>(place) * bucket.PostponementCooldownInSeconds);
        notification.DeliveryTime = bucket.EndAfter(notification.DeliveryTime) + behindOthers;
        into.Add(notification);
    }
}

engine::Maybe<const QuietTimeBucketSettings> LocalNotificationService::QuietTimeAt(DateTime time) const {
    // Searched from the back, so the bucket added last wins where two overlap.
    const auto bucket = std::find_if(m_quietTimeBuckets.rbegin(), m_quietTimeBuckets.rend(),
                                     [time](const auto& candidate) { return candidate.Covers(time); });
    if (bucket == m_quietTimeBuckets.rend()) return {};
    return *bucket;
}

DateTime LocalNotificationService::PostponedTime(DateTime time) const {
    const auto bucket = QuietTimeAt(time);
    // This is the plain end, without the seconds that Postpone adds for a later place in the
    // queue.
    return bucket ? bucket->EndAfter(time) : time;
}

LocalNotificationService::Notifications LocalNotificationService::RespectQuietTimes(const Notifications& notifications) const {
    Notifications allowed;
    engine::OrderedMap<const QuietTimeBucketSettings*, Notifications> waiting;
    for (const LocalNotification& notification : notifications) {
        const auto bucket = QuietTimeAt(notification.DeliveryTime);
        if (notification.IgnoreQuietTime || !bucket) {
            allowed.Add(notification);
        } else if (notification.TryToPostpone) {
            // Each bucket has its own queue, and so its own size limit. A notification that
            // reaches neither branch is dropped.
            waiting[bucket.Get()].Add(notification);
        }
    }
    for (const auto& [bucket, queue] : waiting) Postpone(*bucket, queue, allowed);
    return allowed;
}

LocalNotificationService::Notifications LocalNotificationService::CleanUp(Notifications notifications) const {
    // A negative setting counts as zero, so nothing that is already past due gets through.
    const DateTime earliest = LocalNow() + std::max(MinTimeFromAppBackground, TimeSpan());
    std::erase_if(notifications, [&](const LocalNotification& notification) { return notification.DeliveryTime < earliest; });
    std::stable_sort(notifications.begin(), notifications.end(),
                     [](const auto& a, const auto& b) { return a.DeliveryTime < b.DeliveryTime; });

    Notifications kept;
    for (const LocalNotification& notification : notifications) {
        // Looking at the last kept one is enough because the list is sorted. With 10 minutes
        // between, 12:00 at priority 0, 12:05 at 1 and 12:12 at 0 leave just 12:05: it replaces
        // 12:00, and 12:12 is only 7 minutes behind it. A replacement is never earlier than what
        // it replaces, so the gap before it can't shrink.
        if (kept.empty() || notification.DeliveryTime - kept.back().DeliveryTime >= MinTimeBetweenNotifications) {
            kept.Add(notification);
        } else if (notification.QueuePriority > kept.back().QueuePriority) {
            kept.back() = notification;
        }
    }
    return kept;
}

}  // namespace analytics
