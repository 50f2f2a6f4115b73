// What the phone tells players while they are away.
#include <gtest/gtest.h>

#include "fake_clock.h"
#include "services/analytics/notifications/local_notification_service.h"
#include "services/analytics/notifications/notification_centre.h"

namespace {

using analytics::DayOfWeek;
using analytics::LocalNotification;
using engine::DateTime;
using engine::TimeSpan;

// Remembers title and time of what is sent until everything scheduled is cancelled, as the phone
// would.
struct Centre : analytics::INotificationCentre {
    int apiLevel = 34;
    std::vector<std::pair<std::string, DateTime>> scheduled;

    int SystemApiLevel() const override { return apiLevel; }
    void Initialise(const analytics::NotificationChannel&) override {}
    void RegisterChannel(const analytics::NotificationChannel&) override {}
    void DeleteChannel(const std::string&) override {}
    // Returns the new count as the id: 1 for the first, 2 for the second. Numbers start again
    // after CancelAllScheduled.
    int Send(const Record& record, const std::string&, std::optional<int>) override {
        scheduled.emplace_back(record.title, record.fireTime);
        return static_cast<int>(scheduled.size());
    }
    void CancelAllScheduled() override { scheduled.clear(); }
    void CancelAllDisplayed() override {}
    std::string LastIntentData() const override { return {}; }
    bool AreNotificationsBlocked() const override { return false; }
    void OpenNotificationSettings() override {}
};

// Is itself the builder that the service asks for notifications, and hands it whatever the test
// has put into wanted.
class LocalNotifications : public testing::Test, public analytics::INotificationBuilder {
protected:
    using Schedule = decltype(Centre::scheduled);

    LocalNotifications() { service.AddFactory(*this); }

    engine::List<LocalNotification> BuildNotifications() override { return wanted; }
    // Plays one visit to the game. The return to the foreground clears what an earlier call has
    // scheduled, so several calls in one test do not mix; going to the background then builds and
    // schedules the new list.
    Schedule Leave(engine::List<LocalNotification> notifications) {
        wanted = std::move(notifications);
        service.OnForeground();
        service.OnBackground();
        return centre.scheduled;
    }
    DateTime In(double seconds) const { return service.LocalNow() + TimeSpan::Seconds(seconds); }

    FakeClock clock;
    Centre centre;
    analytics::AndroidLocalNotificationPlatform platform{centre};
    analytics::LocalNotificationService service{platform, clock};
    engine::List<LocalNotification> wanted;
};

TEST_F(LocalNotifications, ComeNeitherTooSoonNorTooClose) {
    constexpr int k_day = 86400;
    service.MinTimeFromAppBackground = TimeSpan::Seconds(60);
    service.MinTimeBetweenNotifications = TimeSpan::Seconds(300);
    // "Too soon" misses the 60 seconds by one and is dropped despite its high priority. "Less
    // important", at exactly 60, would be allowed but is too close to "Important" and has to
    // yield. "Later" has the same priority as "Important", so the earlier one stays. "Daily" comes
    // exactly 300 seconds after it, which is far enough.
    const Schedule schedule = Leave({
        {.Title = "Daily", .DeliveryTime = In(420), .RepeatInterval = TimeSpan::Days(1), .RepetitionCount = 2},
        {.Title = "Too soon", .DeliveryTime = In(59), .QueuePriority = 9},
        {.Title = "Less important", .DeliveryTime = In(60), .QueuePriority = 1},
        {.Title = "Important", .DeliveryTime = In(120), .QueuePriority = 5, .RepetitionCount = 4},
        {.Title = "Later", .DeliveryTime = In(180), .QueuePriority = 5},
    });
    // Two repetitions make three deliveries, as the first one is not counted. "Important" comes
    // once in spite of its count of 4, because it has no interval.
    EXPECT_EQ(schedule, (Schedule{{"Important", In(120)}, {"Daily", In(420)}, {"Daily", In(420 + k_day)}, {"Daily", In(420 + 2 * k_day)}}));
}

TEST_F(LocalNotifications, OutlastARestartUntilThePlayerIsThere) {
    const Schedule schedule = Leave({{.Title = "Daily", .DeliveryTime = In(1)}});
    // Creating a service must not cancel anything, for the process may start without the player;
    // only OnForeground does.
    analytics::LocalNotificationService restarted(platform, clock);
    EXPECT_EQ(centre.scheduled, schedule);
    restarted.OnForeground();
    EXPECT_TRUE(centre.scheduled.empty());
}

TEST_F(LocalNotifications, AreNoMoreThanAPhoneKeeps) {
    constexpr int k_kept = 500;
    // The first delivery comes on top of the repetitions kept, which makes 501. Without this limit
    // the service would try to schedule two billion.
    EXPECT_EQ(Leave({{.DeliveryTime = In(1), .RepeatInterval = TimeSpan::Days(1), .RepetitionCount = 2'000'000'000}}).size(), 1u + k_kept);
}

TEST_F(LocalNotifications, WaitForTheEndOfAQuietTime) {
    // The nights run past midnight, from 22:00 to 8:00. Of the notifications postponed to their
    // end, two are kept, 600 seconds apart.
    service.AddQuietTimeBucket({"Nights", true, DayOfWeek::Monday, DayOfWeek::Friday, TimeSpan::Hours(22), TimeSpan::Hours(8), 2, 600});
    // The 1st of March 2100 is a Monday, so the days 2, 3 and 6 fall on the weekdays that the
    // constants name.
    const auto at = [](int day, int hour, int minute = 0) { return DateTime::Utc(2100, 3, day, hour, minute); };
    constexpr int k_tuesday = 2, k_wednesday = 3, k_saturday = 6;
    const auto patient = [](const char* title, DateTime time, int priority = 0) {
        return LocalNotification{.Title = title, .DeliveryTime = time, .TryToPostpone = true, .QueuePriority = priority};
    };
    const DateTime night = at(k_tuesday, 23, 30);

    EXPECT_EQ(Leave({patient("a", at(k_tuesday, 7))}), (Schedule{{"a", at(k_tuesday, 8)}}));
    // Saturday lies outside the bucket's days, so the same hour of the night is left alone.
    EXPECT_EQ(Leave({patient("a", at(k_saturday, 23, 30))}), (Schedule{{"a", at(k_saturday, 23, 30)}}));
    // All three want 23:30. By priority "a" gets 8:00 and "b" 8:10, ten minutes later; "c" is the
    // third and is dropped.
    EXPECT_EQ(Leave({patient("c", night, 1), patient("a", night, 3), patient("b", night, 2)}),
              (Schedule{{"a", at(k_wednesday, 8)}, {"b", at(k_wednesday, 8, 10)}}));
    // Without TryToPostpone a notification in a quiet time is lost, unless it ignores quiet times
    // altogether.
    EXPECT_EQ(Leave({{.Title = "dropped", .DeliveryTime = night}, {.Title = "urgent", .DeliveryTime = night, .IgnoreQuietTime = true}}),
              (Schedule{{"urgent", night}}));

    // These days wrap around the end of the week. Tuesday at 7:00 now lies in both buckets, one
    // ending at 8:00 and the other at 10:00.
    service.AddQuietTimeBucket({"Long weekend", true, DayOfWeek::Saturday, DayOfWeek::Tuesday, {}, TimeSpan::Hours(10), 1, 0});
    EXPECT_EQ(Leave({patient("a", at(k_tuesday, 7))}), (Schedule{{"a", at(k_tuesday, 10)}})) << "the later bucket decides";
}

// A notification for a fixed moment, such as an event's end, must come at that moment.
TEST_F(LocalNotifications, ComeInTimeWhenSummerTimeHasBegunMeanwhile) {
    struct SpringClock : FakeClock {
        // The offset changes from -5 to -4 hours in 12 hours' time, between now and the moment
        // asked for.
        TimeSpan UtcOffsetAt(DateTime utc) const override { return TimeSpan::Hours(utc < now + TimeSpan::Hours(12) ? -5 : -4); }
    } phone;
    const analytics::LocalNotificationService notifications(platform, phone);
    // The offset has to be that of the target moment: 24 - 4 gives 20 hours. Today's offset would
    // give 19, and the notification would come an hour early.
    EXPECT_EQ(notifications.LocalTimeIn(TimeSpan::Days(1)), phone.now + TimeSpan::Hours(24 - 4));
}

TEST_F(LocalNotifications, HaveOtherTextsOnOldPhones) {
    const engine::List<LocalNotification> two{{.Title = "new", .FallbackTitle = "old", .DeliveryTime = In(1)},
                                              {.Title = "only", .DeliveryTime = In(2)}};
    EXPECT_EQ(Leave(two), (Schedule{{"new", In(1)}, {"only", In(2)}}));
    centre.apiLevel = 22;
    // "only" has no fallback and keeps its title rather than coming without one.
    EXPECT_EQ(Leave(two), (Schedule{{"old", In(1)}, {"only", In(2)}}));
    // Switching the service off schedules nothing new, and what the previous call left behind is
    // gone as well.
    service.Enable = false;
    EXPECT_TRUE(Leave(two).empty());
}

}  // namespace
