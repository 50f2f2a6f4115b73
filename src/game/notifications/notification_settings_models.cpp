#include "game/notifications/notification_settings_models.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace notifications {

static const engine::Registered<LocalNotificationServiceSettings> s_localNotificationServiceSettings;

namespace {
struct SecondsForm {
    static void Read(engine::TimeSpan& target, const engine::Value& from, engine::DataReader&) {
        target = engine::TimeSpan::Seconds(from.AsNumber());
    }
    static engine::Value Write(const engine::TimeSpan& source, engine::FieldStyle) { return source.TotalSeconds(); }
};
}  // namespace

void LocalNotificationServiceSettings::Describe(engine::Fields& f) {
    const engine::DataType& seconds = engine::TypeOf<engine::TimeSpan, SecondsForm>();
    f("Enable", Enable)("PrintDebug", PrintDebug)("MinTimeFromAppBackgroundSeconds", MinTimeFromAppBackground, seconds);
    f("MinTimeBetweenNotificationsSeconds", MinTimeBetweenNotifications, seconds);
}

void NotificationsPermissionData::Describe(engine::Fields& f) { f("Prerequisites", Prerequisites); }

void LocalNotificationServiceRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("MinTimeFromAppBackground", MinTimeFromAppBackground)("MinTimeBetweenNotifications", MinTimeBetweenNotifications);
    f("Enable", Enable)("PrintDebug", PrintDebug);
}

void QuietTimeNotificationSettings::Describe(engine::Fields& f) {
    f("IgnoreQuietTime", IgnoreQuietTime)("TryToPostpone", TryToPostpone)("QueuePriority", QueuePriority);
}

void RepeatingNotificationSettings::Describe(engine::Fields& f) { f("RepeatInterval", RepeatInterval)("RepetitionCount", RepetitionCount); }

void BaseNotificationDataModel::Describe(engine::Fields& f) {
    f("Title", Title)("FallbackTitle", FallbackTitle)("Body", Body)("FallbackBody", FallbackBody);
    f("SmallIcon", SmallIcon)("BigIcon", BigIcon)("Channel", Channel);
    f("QuietTimeSettings", QuietTimeSettings)("RepetitionSettings", RepetitionSettings);
}

void EventNotificationDataModel::Describe(engine::Fields& f) {
    BaseNotificationDataModel::Describe(f);
    f("EventName", EventName);
}

void TimeSpanNotificationDataModel::Describe(engine::Fields& f) {
    BaseNotificationDataModel::Describe(f);
    f("TimeSpan", TimeSpan);
}

void LocalNotificationConfigSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("InactivityNotifications", InactivityNotifications)("EventEndedNotifications", EventEndedNotifications);
    f("LivesRefillNotifications", LivesRefillNotifications);
}

}  // namespace notifications
