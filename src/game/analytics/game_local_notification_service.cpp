#include "game/analytics/game_local_notification_service.h"

#include "engine/app/preferences.h"

namespace analytics {

bool GameLocalNotificationService::GetHasPlayerGrantedProvisionalPermission() const {
    return m_preferences.GetInt(k_playerPrefsPermissionPopupSeenKey) == 1;
}

void GameLocalNotificationService::SetHasPlayerGrantedProvisionalPermission(bool hasGranted) {
    m_preferences.Set(k_playerPrefsPermissionPopupSeenKey, hasGranted ? 1 : 0);
}

engine::Task<bool> GameLocalNotificationService::RequestAndroidAuthorization() {
    SetHasPlayerGrantedProvisionalPermission(true);
    const bool isGranted = m_platform && co_await m_platform->RequestPermission();
    HasNotificationsPermission.SetValue(HasAndroidNotificationPermission());
    co_return isGranted;
}

}  // namespace analytics
