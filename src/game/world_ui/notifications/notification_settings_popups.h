#pragma once

#include "game/analytics/notifications/game_local_notification_service.h"
#include "game/world_ui/menus/menu_bases.h"

// Once the phone has asked, the permission can only be changed in its own settings. These lead there.
namespace world_ui {

template <class MonoType>
class FSNotificationSettingsPopup : public FSMenu<MonoType> {
protected:
    FSNotificationSettingsPopup(world::WorldSceneServices& services, const char* openMessage)
        : FSMenu<MonoType>(services), m_openMessage(openMessage) {}

    bool Handle(const std::string& text, const framework::IFlowMessage&) override {
        if (text != m_openMessage && text != "ClosePopup") return false;
        if (text == m_openMessage) this->m_services.gameLocalNotificationService->OpenNotificationSettings();
        this->Stack()->Pop();
        return true;
    }

private:
    const char* const m_openMessage;
};

class FMEnableNotificationsPopup : public FMMenuPopup {};
class FMDisableNotificationsPopup : public FMMenuPopup {};

class FSEnableNotificationsPopup : public FSNotificationSettingsPopup<FMEnableNotificationsPopup> {
public:
    explicit FSEnableNotificationsPopup(world::WorldSceneServices& services);
};

class FSDisableNotificationsPopup : public FSNotificationSettingsPopup<FMDisableNotificationsPopup> {
public:
    explicit FSDisableNotificationsPopup(world::WorldSceneServices& services);
};

}  // namespace world_ui
