#pragma once

#include <climits>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/list.h"

namespace analytics {

// A message that the phone shows while the app is closed.
struct LocalNotification {
    static constexpr int k_noId = INT_MIN;

    std::string Channel;  // under which the player finds it in the phone's settings
    std::string Title, FallbackTitle;
    std::string Body, FallbackBody;  // the fallbacks are for old phones, and may be empty
    engine::DateTime DeliveryTime;   // in the phone's local time
    bool IgnoreQuietTime = false;
    bool TryToPostpone = false;  // to the end of a quiet time, instead of being dropped
    int QueuePriority = 0;       // decides between two that come too close together; below 0 is what can wait
    engine::TimeSpan RepeatInterval;
    int RepetitionCount = 0;  // how often the notification is repeated after the first time
    std::string SmallIcon, LargeIcon;
    std::string Payload;  // given back to the app when the player opens it by this notification
    int Id = k_noId;      // the notification's id at the phone, from when it is scheduled
};

// A kind of notification, as the phone's settings list it.
struct NotificationChannel {
    enum class NotificationStyle { None = 0, NoSound = 2, Default = 3, Popup = 4 };
    enum class LockScreenPrivacyMode { Secret = -1, Private = -1000, Public = 1 };

    std::string Id;
    std::string Name;
    std::string Description;
    NotificationStyle Style = NotificationStyle::Popup;
    bool ShowsBadge = true;
    bool ShowLights = false;
    bool Vibrates = true;
    bool HighPriority = false;  // may disturb a player who has asked for quiet
    LockScreenPrivacyMode Privacy = LockScreenPrivacyMode::Public;
    std::vector<std::int64_t> VibrationPattern;  // in milliseconds; may be empty
};

// Says what the player should be told, as things stand when the app is left.
class INotificationBuilder {
public:
    virtual ~INotificationBuilder() = default;
    virtual engine::List<LocalNotification> BuildNotifications() = 0;
};

}  // namespace analytics
