#include "game/notifications/notification_builders.h"

#include "engine/data/fields.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/notifications/notification_settings_models.h"
#include "kit/foundation/json.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "services/settings/iremote_settings_service.h"

namespace notifications {

analytics::NotificationChannel LocalNotificationChannels::CreateChannel(std::string_view id) {
    static const engine::OrderedMap<std::string, std::pair<const char*, const char*>> k_namesAndDescriptions{
        {k_InactivityChannelID, {"Inactivity", "Notification channel for inactivity notifs"}},
        {k_LivesRefilledFeatureChannelID, {"Lives refilled", "Notification channel for lives refilled"}},
        {k_EventEndedChannelID, {"EventEnded", "Notification channel for event ended"}},
        {k_PosOrNegSocialFeatureChannelID, {"Zozir & Idez feature", "Notification channel for the Zozir & Idez feature"}},
        {k_TestChannelID, {"Test", "Notification channel for test notifs"}},
        {k_PromoPlayChannelID, {"Sweepstakes", "Notification channel for the sweepstakes"}},
    };
    const auto& [name, description] = k_namesAndDescriptions.At(id);
    return {.Id = std::string(id),
            .Name = name,
            .Description = description,
            .ShowLights = true,
            .HighPriority = true,
            .VibrationPattern = {50, 100, 150}};
}

std::string LocalNotificationPayload::ToJson() const { return foundation::Json::Serialize(*this); }

void LocalNotificationPayload::Describe(engine::Fields& f) { f("Context", Context)("NotificationType", NotificationType); }

engine::DateTime NotificationBuilderBase::ConvertTimeForBrisaPlatform(engine::DateTime time) const {
    return GetOffsetTime(time - m_timeProvider.UtcNow());
}

engine::List<analytics::LocalNotification> ConfiguredNotificationBuilder::BuildNotifications() {
    const auto config = m_services.remoteSettingsService.TryGetDataModelCopy<LocalNotificationConfigSettings>();
    return config ? Build(*config) : engine::List<analytics::LocalNotification>();
}

analytics::LocalNotification ConfiguredNotificationBuilder::Create(const BaseNotificationDataModel& model, const char* channel,
                                                                   std::string context, engine::TimeSpan delay) const {
    const auto text = [this](const std::string& key) {
        return key.empty() ? key : m_services.localisationService.GetLocalisedTextFromKey(key);
    };
    return {.Channel = channel,
            .Title = text(model.Title),
            .FallbackTitle = text(model.FallbackTitle),
            .Body = text(model.Body),
            .FallbackBody = text(model.FallbackBody),
            .DeliveryTime = GetOffsetTime(delay),
            .IgnoreQuietTime = model.QuietTimeSettings.IgnoreQuietTime,
            .TryToPostpone = true,
            .QueuePriority = model.QuietTimeSettings.QueuePriority,
            .RepeatInterval = model.RepetitionSettings.RepeatInterval,
            .RepetitionCount = model.RepetitionSettings.RepetitionCount,
            .SmallIcon = model.SmallIcon,
            .LargeIcon = model.BigIcon,
            .Payload = LocalNotificationPayload{std::move(context)}.ToJson()};
}

engine::List<analytics::LocalNotification> InactivityLocalNotificationBuilder::Build(const LocalNotificationConfigSettings& config) {
    constexpr const char* k_channel = LocalNotificationChannels::k_InactivityChannelID;
    engine::List<analytics::LocalNotification> reminders;
    for (const auto& model : config.InactivityNotifications) reminders.Add(Create(model, k_channel, k_channel, model.TimeSpan));
    return reminders;
}

engine::List<analytics::LocalNotification> EventEndedNotificationBuilder::Build(const LocalNotificationConfigSettings& config) {
    constexpr const char* k_channel = LocalNotificationChannels::k_EventEndedChannelID;
    const events::EventPtr event = m_eventService.BrisaEventService().GetEventById(m_eventId);
    const auto* const handler = dynamic_cast<const events::IEventNotificationsHandler*>(event.get());
    if (!handler || !handler->ConcernsPlayer() || event->StateCategory() != events::EventStateCategory::Active) return {};
    for (const EventNotificationDataModel& model : config.EventEndedNotifications) {
        if (model.EventName != handler->EventNotificationID()) continue;
        return {Create(model, k_channel, model.EventName + k_channel, event->EndTime() - m_timeProvider.UtcNow())};
    }
    return {};
}

engine::List<analytics::LocalNotification> TestNotificationBuilder::BuildNotifications() {
    analytics::LocalNotification notification = m_localNotificationService.CreateNotification(LocalNotificationChannels::k_TestChannelID);
    notification.Title = notification.FallbackTitle = notification.Body = notification.FallbackBody = "Test notification";
    notification.DeliveryTime = GetOffsetTime(m_delay);
    notification.IgnoreQuietTime = true;
    notification.SmallIcon = "ic_stat_favorite_border";
    notification.LargeIcon = "ic_shortcut_favorite";
    notification.Payload = LocalNotificationPayload{"Test"}.ToJson();
    return {notification};
}

}  // namespace notifications
