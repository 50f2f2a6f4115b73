#include "game/world_ui/notifications/notification_settings_popups.h"

#include "engine/data/type_registry.h"

namespace world_ui {

static const engine::Registered<FMEnableNotificationsPopup> s_enableNotificationsPopup;
static const engine::Registered<FMDisableNotificationsPopup> s_disableNotificationsPopup;

FSEnableNotificationsPopup::FSEnableNotificationsPopup(world::WorldSceneServices& services)
    : FSNotificationSettingsPopup(services, "OpenSettings") {}

FSDisableNotificationsPopup::FSDisableNotificationsPopup(world::WorldSceneServices& services)
    : FSNotificationSettingsPopup(services, "DisableNotifications") {}

}  // namespace world_ui
