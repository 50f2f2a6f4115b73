#pragma once

#include "services/analytics/notifications/local_notification_service.h"

namespace engine {
class Fields;
}

namespace events {
class GameBrisaEventService;
}

namespace framework {
class ITimeProvider;
}

namespace presentation {
class GameLocalisationService;
}

namespace settings {
class IRemoteSettingsService;
}

namespace notifications {

struct BaseNotificationDataModel;
class LocalNotificationConfigSettings;

// The kinds of notification that the game sends.
struct LocalNotificationChannels {
    static constexpr const char* k_InactivityChannelID = "General";
    static constexpr const char* k_LivesRefilledFeatureChannelID = "LivesRefilled";
    static constexpr const char* k_EventEndedChannelID = "EventEnded";
    static constexpr const char* k_PosOrNegSocialFeatureChannelID = "PosOrNegSocialFeature";
    static constexpr const char* k_TestChannelID = "Test";
    static constexpr const char* k_PromoPlayChannelID = "PromoPlay";

    // The channel for one of the ids above.
    static analytics::NotificationChannel CreateChannel(std::string_view id);
};

// The data that a notification hands to the game when the player opens the game with it.
struct LocalNotificationPayload {
    static constexpr const char* k_localNotificationType = "local";

    std::string Context;
    std::string NotificationType = k_localNotificationType;

    std::string ToJson() const;
    void Describe(engine::Fields& f);
};

class NotificationBuilderBase : public analytics::INotificationBuilder {
protected:
    NotificationBuilderBase(const analytics::LocalNotificationService& service, const framework::ITimeProvider& timeProvider)
        : m_localNotificationService(service), m_timeProvider(timeProvider) {}

    // Delivery times on the phone's clock: the first for a time span from now, the second for a moment of the trusted clock.
    engine::DateTime GetOffsetTime(engine::TimeSpan span) const { return m_localNotificationService.LocalTimeIn(span); }
    engine::DateTime ConvertTimeForBrisaPlatform(engine::DateTime time) const;

    const analytics::LocalNotificationService& m_localNotificationService;
    const framework::ITimeProvider& m_timeProvider;
};

// Base of builders whose notifications stand in the remote settings.
class ConfiguredNotificationBuilder : public NotificationBuilderBase {
public:
    struct Services {
        const analytics::LocalNotificationService& localNotificationService;
        const presentation::GameLocalisationService& localisationService;
        const settings::IRemoteSettingsService& remoteSettingsService;
        const framework::ITimeProvider& timeProvider;
    };

    explicit ConfiguredNotificationBuilder(const Services& services)
        : NotificationBuilderBase(services.localNotificationService, services.timeProvider), m_services(services) {}

    engine::List<analytics::LocalNotification> BuildNotifications() final;

protected:
    virtual engine::List<analytics::LocalNotification> Build(const LocalNotificationConfigSettings& config) = 0;
    analytics::LocalNotification Create(const BaseNotificationDataModel& model, const char* channel, std::string context,
                                        engine::TimeSpan delay) const;

private:
    const Services m_services;
};

// Reminds players who stay away.
class InactivityLocalNotificationBuilder : public ConfiguredNotificationBuilder {
public:
    using ConfiguredNotificationBuilder::ConfiguredNotificationBuilder;

protected:
    engine::List<analytics::LocalNotification> Build(const LocalNotificationConfigSettings& config) override;
};

// Tells the player that a live event which he has met is over. The builder keeps the event's id and not the event, because a
// refresh may make the event anew.
class EventEndedNotificationBuilder : public ConfiguredNotificationBuilder {
public:
    EventEndedNotificationBuilder(const Services& services, const events::GameBrisaEventService& eventService, std::string eventId)
        : ConfiguredNotificationBuilder(services), m_eventService(eventService), m_eventId(std::move(eventId)) {}

protected:
    engine::List<analytics::LocalNotification> Build(const LocalNotificationConfigSettings& config) override;

private:
    const events::GameBrisaEventService& m_eventService;
    const std::string m_eventId;
};

// Sends testers a notification after a while.
class TestNotificationBuilder : public NotificationBuilderBase {
public:
    TestNotificationBuilder(const analytics::LocalNotificationService& service, engine::TimeSpan delay,
                            const framework::ITimeProvider& timeProvider)
        : NotificationBuilderBase(service, timeProvider), m_delay(delay) {}

    engine::List<analytics::LocalNotification> BuildNotifications() override;

private:
    const engine::TimeSpan m_delay;
};

}  // namespace notifications
