/*
 * Tells whether the game may show notifications, asks the phone for that right and measures the
 * player's last absence. The answer joins two sources, the permission platform and the
 * notification centre, and is asked afresh at each call. A request leaves its task behind for
 * callers to watch. FocusChanged has to be told of both the loss and the return of focus, since
 * the first stamps the time that the second subtracts.
 */
#pragma once

#include <functional>
#include <optional>

#include "engine/app/device_clock.h"
#include "services/analytics/notification_permission_platform.h"
#include "services/analytics/notifications/notification_centre.h"

namespace analytics {

// The phone's side of the permission, for a game that has no question of its own to ask first.
class NotificationPermissionHelper {
public:
    using RemoteNotificationsTokenHandler = std::function<void(const std::string& token)>;

    // The helper keeps references and owns none of the three objects, so they must outlive it.
    NotificationPermissionHelper(INotificationPermissionPlatform& permission, INotificationCentre& centre,
                                 const engine::IDeviceClock& clock)
        : m_permission(permission), m_centre(centre), m_clock(clock) {}

    bool HasNotificationPermission() const { return m_permission.HasPermission() && !m_centre.AreNotificationsBlocked(); }
    // A new request takes the place of the earlier task. Until the first one,
    // NotificationPermissionRequest() holds nothing.
    void RequestPermissionForNotifications() { m_notificationPermissionRequest = m_permission.RequestPermission(); }
    const std::optional<engine::Task<bool>>& NotificationPermissionRequest() const { return m_notificationPermissionRequest; }

    bool CanOpenNotificationSettings() const { return true; }
    void OpenNotificationSettings() { m_centre.OpenNotificationSettings(); }

    void FocusChanged(bool focus) {
        if (focus) {
            // Leaving at 12:00:00 and returning at 12:00:30 gives 30 seconds. Leaving again
            // doesn't touch this value, so it can be read until the next return.
            m_backgroundDuration = m_clock.UtcNow() - m_backgroundTime;
        } else {
            m_backgroundTime = m_clock.UtcNow();
        }
    }
    // How long the player was last away, in the phone's settings for instance.
    engine::TimeSpan BackgroundDuration() const { return m_backgroundDuration; }

    void SetTokenReceivedHandler(RemoteNotificationsTokenHandler handler) { m_tokenReceivedCallback = std::move(handler); }

private:
    INotificationPermissionPlatform& m_permission;
    INotificationCentre& m_centre;
    const engine::IDeviceClock& m_clock;
    RemoteNotificationsTokenHandler m_tokenReceivedCallback;
    engine::DateTime m_backgroundTime;
    engine::TimeSpan m_backgroundDuration;
    std::optional<engine::Task<bool>> m_notificationPermissionRequest;
};

}  // namespace analytics
