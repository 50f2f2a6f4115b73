#pragma once

#include <memory>
#include <string>

#include "game/framework/world_flow_bases.h"
#include "game/notifications/game_local_notification_service.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace hud {

using notifications::NotificationPermissionPopupContext;

// The game's own question whether it may send notifications; a yes leads on to the phone's.
class FSNotificationPermissionPopup : public framework::Screen<world::FSWorldBase, class FMNotificationPermissionPopup> {
public:
    FSNotificationPermissionPopup(world::WorldSceneServices& services, NotificationPermissionPopupContext context)
        : Screen(services), m_context(context) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    engine::Task<> AskPhone();

    const NotificationPermissionPopupContext m_context;
    bool m_backPressed = false;
    bool m_closePopup = false;
};

class FMNotificationPermissionPopup : public world::FMWorldBase {
public:
    // Writes the popup's text. It names the occasion, where the template has words for it.
    void UpdatePopupText(const presentation::GameLocalisationService& localisationService, NotificationPermissionPopupContext context);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::OrderedMap<NotificationPermissionPopupContext, std::string> m_notificationContextStringPairings;
    engine::Ref<foundation::LocalisedTextLabel> m_bodyTextField;
};

}  // namespace hud
