#pragma once

#include "game/notifications/game_local_notification_service.h"
#include "game/world_ui/menus/menu_bases.h"

// The popups that lead to the phone's own settings. Once the phone has asked, the permission can only be changed there.
namespace world_ui {

class FSNotificationSettingsPopup : public FSMenu {
protected:
    FSNotificationSettingsPopup(world::WorldSceneServices& services, const char* openMessage)
        : FSMenu(services), m_openMessage(openMessage) {}

    bool Handle(const std::string& text, const IFlowMessage&) override {
        if (text != m_openMessage && text != "ClosePopup") return false;
        if (text == m_openMessage) m_services.gameLocalNotificationService->OpenNotificationSettings();
        Stack()->Pop();
        return true;
    }

private:
    const char* const m_openMessage;
};

class FMEnableNotificationsPopup : public FMMenuPopup {};
class FMDisableNotificationsPopup : public FMMenuPopup {};

class FSEnableNotificationsPopup : public framework::Screen<FSNotificationSettingsPopup, FMEnableNotificationsPopup> {
public:
    explicit FSEnableNotificationsPopup(world::WorldSceneServices& services) : Screen(services, "OpenSettings") {}
};

class FSDisableNotificationsPopup : public framework::Screen<FSNotificationSettingsPopup, FMDisableNotificationsPopup> {
public:
    explicit FSDisableNotificationsPopup(world::WorldSceneServices& services) : Screen(services, "DisableNotifications") {}
};

}  // namespace world_ui
