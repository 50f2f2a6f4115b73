#include "game/world_ui/menus/settings/notification_settings_popups.h"

#include "engine/data/type_registry.h"

namespace world_ui {

static const engine::Registered<FMEnableNotificationsPopup> s_enableNotificationsPopup;
static const engine::Registered<FMDisableNotificationsPopup> s_disableNotificationsPopup;

}  // namespace world_ui
