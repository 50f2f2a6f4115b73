#pragma once

#include <string>

#include "engine/app/device_clock.h"
#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "kit/framework/services/service.h"

namespace analytics {

// A message that the phone shows while the app is closed.
struct LocalNotification {
    std::string Channel;  // under which the player finds it in the phone's settings
    std::string Title;
    std::string Body;
    engine::DateTime DeliveryTime;  // by the phone's own clock and zone
    int QueuePriority = 0;          // decides between two that come too close together
    engine::TimeSpan RepeatInterval;
    int RepetitionCount = 0;  // after the first time
};

// Says what the player should be told, as things stand when the app is left.
class INotificationBuilder {
public:
    virtual ~INotificationBuilder() = default;
    virtual engine::List<LocalNotification> BuildNotifications() = 0;
};

class ILocalNotificationPlatform {
public:
    virtual ~ILocalNotificationPlatform() = default;
    virtual void ScheduleNotification(const LocalNotification& notification) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
};

// A device that shows none.
class NoLocalNotificationPlatform : public ILocalNotificationPlatform {
public:
    void ScheduleNotification(const LocalNotification&) override {}
    void CancelAllScheduledNotifications() override {}
    void DismissAllDisplayedNotifications() override {}
};

class LocalNotificationServiceSettings : public engine::Asset {
public:
    bool Enable = false;
    int MinTimeFromAppBackgroundSeconds = 0;
    int MinTimeBetweenNotificationsSeconds = 0;

    void Describe(engine::Fields& f) override;
};

// Asks all builders whenever the app is left, and hands the phone what is worth telling. Whoever comes back finds nothing old.
class LocalNotificationService : public framework::IService, public framework::IAppFocusSubscriber {
public:
    LocalNotificationService(ILocalNotificationPlatform& platform, const engine::IDeviceClock& clock,
                             std::shared_ptr<const LocalNotificationServiceSettings> settings);

    void AddFactory(INotificationBuilder& builder) { m_notificationBuilders.Add(&builder); }

    void AppLostFocus() override;
    void AppGainedFocus() override;

private:
    engine::List<LocalNotification> CollectNotifications() const;
    // The earlier one stays, unless the later one is more important.
    engine::List<LocalNotification> KeepApart(const engine::List<LocalNotification>& notifications) const;

    ILocalNotificationPlatform& m_platform;
    const engine::IDeviceClock& m_clock;
    const std::shared_ptr<const LocalNotificationServiceSettings> m_settings;
    engine::List<INotificationBuilder*> m_notificationBuilders;
};

}  // namespace analytics
