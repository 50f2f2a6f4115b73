#pragma once

#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "match3/core/basics/observable.h"
#include "services/analytics/notification_permission_platform.h"

namespace engine {
class Preferences;
}

namespace analytics {

// Why the game asks whether it may send notifications.
enum class NotificationPermissionPopupContext {
    None,
    PrerequisitesMet,
    OutOfLives,
    EndOfContentReached,
    EventEnded,
    NotificationSettingsToggled
};

// The game's side of notifications: whether it may send any. It asks in its own words before it lets the phone ask.
class GameLocalNotificationService : public engine::Living, public framework::IService, public framework::IAppFocusSubscriber {
public:
    static constexpr const char* k_playerPrefsPermissionPopupSeenKey = "NotificationPermissionsPopupSeen";

    // A machine without the platform shows no notifications.
    GameLocalNotificationService(engine::Maybe<INotificationPermissionPlatform> platform, engine::Preferences& preferences)
        : m_platform(platform), m_preferences(preferences) {}

    // As it was last known.
    match3::ObservableBool HasNotificationsPermission;
    bool HasAndroidNotificationPermission() const { return m_platform && m_platform->HasPermission(); }

    // The player has said yes to the game's own question, whatever he told the phone then.
    bool GetHasPlayerGrantedProvisionalPermission() const;
    void SetHasPlayerGrantedProvisionalPermission(bool hasGranted);
    engine::Task<bool> RequestAndroidAuthorization();

    void AppLostFocus() override {}
    void AppGainedFocus() override { HasNotificationsPermission.SetValue(HasAndroidNotificationPermission()); }

private:
    const engine::Maybe<INotificationPermissionPlatform> m_platform;
    engine::Preferences& m_preferences;
};

}  // namespace analytics
