#pragma once

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "kit/framework/conditions/prerequisite.h"
#include "services/settings/game_settings_data_model.h"

namespace notifications {

// Whether the game sends notifications, and how far apart.
struct LocalNotificationSettings {
    engine::TimeSpan MinTimeFromAppBackground, MinTimeBetweenNotifications;
    bool Enable = false;
    bool PrintDebug = false;
};

// The settings that come with the app.
class LocalNotificationServiceSettings : public engine::Asset, public LocalNotificationSettings {
public:
    void Describe(engine::Fields& f) override;
};

// The game asks for the permission to send notifications as soon as one of these conditions is met.
struct NotificationsPermissionData {
    framework::PrerequisiteCollection Prerequisites;

    void Describe(engine::Fields& f);
};

class LocalNotificationServiceRemoteSettings : public settings::GameSettingsDataModel, public LocalNotificationSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.local-notifications-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

struct QuietTimeNotificationSettings {
    bool IgnoreQuietTime = false;
    bool TryToPostpone = false;  // without effect: the builders know what is still worth telling in the morning
    int QueuePriority = 0;

    void Describe(engine::Fields& f);
};

struct RepeatingNotificationSettings {
    engine::TimeSpan RepeatInterval;
    int RepetitionCount = 0;

    void Describe(engine::Fields& f);
};

// One notification; its texts are keys.
struct BaseNotificationDataModel {
    std::string Title, FallbackTitle;
    std::string Body, FallbackBody;
    std::string SmallIcon, BigIcon;
    std::string Channel;
    QuietTimeNotificationSettings QuietTimeSettings;
    RepeatingNotificationSettings RepetitionSettings;

    bool IsValid() const { return !Title.empty() && !Body.empty() && !Channel.empty(); }
    void Describe(engine::Fields& f);
};

// The notification for the end of a live event.
struct EventNotificationDataModel : BaseNotificationDataModel {
    std::string EventName;

    void Describe(engine::Fields& f);
};

// The notification for some time after the player has left.
struct TimeSpanNotificationDataModel : BaseNotificationDataModel {
    engine::TimeSpan TimeSpan;

    void Describe(engine::Fields& f);
};

// What the notifications say.
class LocalNotificationConfigSettings : public settings::GameSettingsDataModel {
public:
    engine::List<TimeSpanNotificationDataModel> InactivityNotifications;
    engine::List<EventNotificationDataModel> EventEndedNotifications;
    engine::List<BaseNotificationDataModel> LivesRefillNotifications;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.local-notifications-config-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace notifications
