#include "game/analytics/notifications/notification_settings_models.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace analytics {

static const engine::Registered<LocalNotificationServiceSettings> s_localNotificationServiceSettings;

LocalNotificationSettings LocalNotificationServiceSettings::Values() const {
    return {.MinTimeFromAppBackground = engine::TimeSpan::Seconds(m_minTimeFromAppBackgroundSeconds),
            .MinTimeBetweenNotifications = engine::TimeSpan::Seconds(m_minTimeBetweenNotificationsSeconds),
            .Enable = m_enable,
            .PrintDebug = m_printDebug};
}

void LocalNotificationServiceSettings::Describe(engine::Fields& f) {
    f("Enable", m_enable)("PrintDebug", m_printDebug)("MinTimeFromAppBackgroundSeconds", m_minTimeFromAppBackgroundSeconds);
    f("MinTimeBetweenNotificationsSeconds", m_minTimeBetweenNotificationsSeconds);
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

}  // namespace analytics
