// What the phone tells players while they are away.
#include <gtest/gtest.h>

#include "game/account/lives/lives_refilled_notification_builder.h"
#include "game/account/player_device.h"
#include "kit/foundation/texts/text_localisation_manager.h"

namespace {

using analytics::LocalNotification;
using engine::TimeSpan;

class Phone : public analytics::ILocalNotificationPlatform {
public:
    engine::List<LocalNotification> scheduled;

    void ScheduleNotification(const LocalNotification& notification) override { scheduled.Add(notification); }
    void CancelAllScheduledNotifications() override { scheduled.clear(); }
    void DismissAllDisplayedNotifications() override {}
};

class Notifications : public testing::Test {
protected:
    Notifications() {
        settings->Enable = true;
        settings->MinTimeFromAppBackgroundSeconds = 60;
        settings->MinTimeBetweenNotificationsSeconds = 300;
    }

    PlayerDevice device;
    Phone phone;
    std::shared_ptr<analytics::LocalNotificationServiceSettings> settings = std::make_shared<analytics::LocalNotificationServiceSettings>();
    analytics::LocalNotificationService service{phone, device.clock, settings};
};

TEST_F(Notifications, AllLivesAreBack) {
    GameRun game(device);
    game.lives.Update();  // a new player gets the first ones
    foundation::TextLocalisationManager texts;
    account::LivesRefilledNotificationBuilder builder(game.lives, texts, device.clock);
    service.AddFactory(builder);
    service.AppLostFocus();
    EXPECT_TRUE(phone.scheduled.empty()) << "none is missing";

    game.EnterLevel();
    game.EndLevel(match_scene::MatchOutcome::Lost);
    device.clock.Pass(TimeSpan::Minutes(4));
    service.AppLostFocus();
    ASSERT_EQ(phone.scheduled.size(), 1u);
    EXPECT_EQ(phone.scheduled[0].DeliveryTime - device.clock.UtcNow() - device.clock.UtcOffset(), game.lives.GetTimeUntilLivesFull());
    service.AppGainedFocus();
    EXPECT_TRUE(phone.scheduled.empty());
}

struct Reminders : analytics::INotificationBuilder {
    engine::List<LocalNotification> reminders;
    engine::List<LocalNotification> BuildNotifications() override { return reminders; }
};

TEST_F(Notifications, NeverTooSoonNorTooClose) {
    const auto in = [&](double seconds) { return device.clock.UtcNow() + device.clock.UtcOffset() + TimeSpan::Seconds(seconds); };
    Reminders builder;
    service.AddFactory(builder);
    builder.reminders = {
        {.Title = "Too soon", .DeliveryTime = in(59)},
        {.Title = "Less important", .DeliveryTime = in(60), .QueuePriority = 1},
        {.Title = "Important", .DeliveryTime = in(120), .QueuePriority = 5},
        {.Title = "Later", .DeliveryTime = in(180), .QueuePriority = 3},
        {.Title = "Daily", .DeliveryTime = in(420), .RepeatInterval = TimeSpan::Days(1), .RepetitionCount = 2},
    };
    service.AppLostFocus();
    std::string titles;
    for (const LocalNotification& notification : phone.scheduled) titles += notification.Title + " ";
    EXPECT_EQ(titles, "Important Daily Daily Daily ");
}

}  // namespace
