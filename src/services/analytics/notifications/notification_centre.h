#pragma once

#include <optional>

#include "services/analytics/notifications/local_notification.h"

namespace analytics {

// The part of the phone's system that keeps notifications and shows them when they are due.
class INotificationCentre {
public:
    struct Record {
        std::string title, text;
        engine::DateTime fireTime;
        std::string smallIcon, largeIcon;
        std::string intentData;
    };

    virtual ~INotificationCentre() = default;

    virtual int SystemApiLevel() const = 0;
    virtual void Initialise(const NotificationChannel& defaultChannel) = 0;
    virtual void RegisterChannel(const NotificationChannel& channel) = 0;
    virtual void DeleteChannel(const std::string& channelId) = 0;

    // Schedules a notification and answers its id, which the centre chooses when none is given.
    virtual int Send(const Record& record, const std::string& channelId, std::optional<int> id) = 0;
    virtual void CancelAllScheduled() = 0;
    virtual void CancelAllDisplayed() = 0;
    // The data of the notification that opened the app; empty when none did.
    virtual std::string LastIntentData() const = 0;

    // Whether the player has switched the app's notifications off in the phone's settings.
    virtual bool AreNotificationsBlocked() const = 0;
    virtual void OpenNotificationSettings() = 0;
};

}  // namespace analytics
