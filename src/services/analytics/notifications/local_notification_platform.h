#pragma once

#include "engine/base/ordered.h"
#include "services/analytics/notifications/local_notification.h"

namespace analytics {

class INotificationCentre;

// The way to the phone's notifications. This base is a machine that shows none.
class LocalNotificationPlatform {
public:
    virtual ~LocalNotificationPlatform() = default;

    virtual void AddNotificationChannel(const NotificationChannel&) {}
    virtual void RemoveAllNotificationChannels() {}
    virtual void ScheduleNotification(LocalNotification&) {}
    virtual void CancelAllScheduledNotifications() {}
    virtual void DismissAllDisplayedNotifications() {}
    virtual std::string GetStartupNotificationPayload() const { return {}; }
};

class AndroidLocalNotificationPlatform : public LocalNotificationPlatform {
public:
    explicit AndroidLocalNotificationPlatform(INotificationCentre& centre) : m_centre(centre) {}

    // Adds a channel, unless there is one with its id already.
    void AddNotificationChannel(const NotificationChannel& channel) override;
    void RemoveAllNotificationChannels() override;
    // Hands a notification to the phone, and gives it its id, unless it has one.
    void ScheduleNotification(LocalNotification& notification) override;
    void CancelAllScheduledNotifications() override;
    void DismissAllDisplayedNotifications() override;
    std::string GetStartupNotificationPayload() const override;

    // Whether the phone is too old for the usual texts.
    bool UseFallback() const;

private:
    INotificationCentre& m_centre;
    engine::OrderedSet<std::string> m_registeredNotificationChannels;
};

}  // namespace analytics
