#pragma once

#include <memory>
#include <optional>

#include "engine/base/living.h"
#include "game/notifications/notification_builders.h"
#include "game/notifications/notification_settings_models.h"
#include "kit/framework/services/service.h"
#include "match3/core/basics/observable.h"
#include "rules/account/game_account_provider.h"
#include "services/analytics/notification_permission_platform.h"
#include "services/settings/overrideable_settings_provider.h"

namespace account {
class EndOfContentService;
}

namespace analytics {
class INotificationCentre;
}

namespace content {
class ContentAbstractionSystem;
}

namespace engine {
class Preferences;
}

namespace notifications {

// Why the game asks whether it may send notifications.
enum class NotificationPermissionPopupContext {
    None,
    PrerequisitesMet,
    OutOfLives,
    EndOfContentReached,
    EventEnded,
    NotificationSettingsToggled
};

// The game's side of notifications: what it sends, and whether it may. It asks in its own words before it lets the phone ask.
class GameLocalNotificationService : public engine::Living, public framework::IService, public framework::IAppFocusSubscriber {
public:
    static constexpr const char* k_notificationPermissionDataPath = "DATA/NotificationsPermissionSettings.json";
    static constexpr const char* k_playerPrefsPermissionPopupSeenKey = "NotificationPermissionsPopupSeen";
    static constexpr int k_androidPermissionRequirementMinimumSDK = 33;
    static constexpr int k_daysAfterLater = 7;

    struct Setup {
        analytics::LocalNotificationService& localNotificationService;
        // On a machine without a notification centre and its permission, no notifications are shown.
        engine::Maybe<analytics::INotificationCentre> centre;
        engine::Maybe<analytics::INotificationPermissionPlatform> permission;
        engine::Preferences& preferences;
        settings::IRemoteSettingsService& remoteSettingsService;
        const framework::ITimeProvider& timeProvider;
        const presentation::GameLocalisationService& localisationService;
        content::ContentAbstractionSystem& cas;
        account::GameAccountProvider& gameAccountService;
        events::GameBrisaEventService& brisaEventService;
        const account::EndOfContentService& endOfContent;
    };

    GameLocalNotificationService(const Setup& setup, std::shared_ptr<const LocalNotificationServiceSettings> bundledSettings);

    // Gathers the builders of notifications. Call it when the account is there; only the first call of a run counts.
    void Init(const engine::List<std::shared_ptr<NotificationBuilderBase>>& notificationBuilders);
    // Call it when the saved game is entered. From then on the phone's planned notifications are cancelled whenever the player is
    // here, and planned anew when he leaves. A player who leaves before gets those that were planned when he left the last time.
    void BeginPlanning(bool hasFocus);

    analytics::LocalNotificationService& LocalNotificationService() const { return m_setup.localNotificationService; }
    const framework::ITimeProvider& TimeProvider() const { return m_setup.timeProvider; }
    ConfiguredNotificationBuilder::Services BuilderServices() const;
    bool Enabled() const { return LocalNotificationService().Enable; }
    void SetEnabled(bool enabled) { LocalNotificationService().Enable = enabled; }

    // Adds a builder, which is asked for its notifications whenever the app is left, for the rest of the run.
    void AddBuilder(std::shared_ptr<NotificationBuilderBase> builder);
    bool DoesNotificationChannelWithContextExist(std::string_view context) const { return m_notificationContexts.Contains(context); }
    void AddNotificationChannelWithContext(std::string_view context, const analytics::NotificationChannel& channel);

    // Whether the phone allows notifications, as far as it was last asked.
    match3::ObservableBool HasNotificationsPermission;
    bool HasAndroidNotificationPermission() const;
    // Whether the player has said yes to the game's own question, whatever he answered to the phone's question then.
    bool GetHasPlayerGrantedProvisionalPermission() const;
    void SetHasPlayerGrantedProvisionalPermission(bool hasGranted);
    engine::Task<bool> RequestAndroidAuthorization();
    // Whether the game's own question may be shown now. Not after a yes, nor when the phone allows notifications anyway, nor for
    // some days after a "Later", nor before he has what he has won in events.
    bool MayAskPlayerForPermission() const;
    void NoteThatPlayerSaidLater();
    // The occasion on which the game may ask now whether it may send notifications; none while there is none.
    std::optional<NotificationPermissionPopupContext> CanPresentNotificationsPermissionPopup() const;
    void OpenNotificationSettings() const;

    void AppLostFocus() override;
    void AppGainedFocus() override;

private:
    void LoadPermissionData();
    void AddEventNotifications();
    int LastWonLevel() const;
    bool HasPlayerDeclined() const;

    const Setup m_setup;
    const settings::OverrideableSettingsProvider<LocalNotificationSettings, LocalNotificationServiceSettings,
                                                 LocalNotificationServiceRemoteSettings>
        m_settings;
    std::optional<NotificationsPermissionData> m_notificationsPermissionData;
    engine::OrderedSet<std::string> m_notificationContexts;
    engine::List<std::shared_ptr<NotificationBuilderBase>> m_builders;
    bool m_isInitialised = false;
    bool m_isPlanning = false;
};

}  // namespace notifications
