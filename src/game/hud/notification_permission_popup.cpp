#include "game/hud/notification_permission_popup.h"

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/progress/end_of_content_service.h"

namespace hud {

namespace {

const engine::Registered<FMNotificationPermissionPopup> s_notificationPermissionPopup;

class FVNotificationPermissionPopup : public world::FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override { return world::HideWorldHUD(4); }
};

}  // namespace

void FSNotificationPermissionPopup::StateEntry_Attaching() {
    Mono().UpdatePopupText(*m_services.localisationService, m_context);
    if (m_context == NotificationPermissionPopupContext::EndOfContentReached)
        m_services.endOfContentService->MarkEndOfContentNotificationShown();
    FSWorldBase::StateEntry_Attaching();
}

void FSNotificationPermissionPopup::StateUpdate_Active() {
    if (m_services.stage->GetEngine().GetInput().DidKeyGoDown(engine::Key::Escape)) m_backPressed = true;
    if (m_closePopup) {
        Stack()->Pop();
    } else {
        FSWorldBase::StateUpdate_Active();
    }
}

world::FSWorldBase::ProcessResult FSNotificationPermissionPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == "AcceptNotifications") {
        m_view->SetInputState(framework::FlowInputState::Unresponsive);
        AskPhone();
    } else if (text == "Close" || text == "DeferNotificationsRequest") {
        m_services.gameLocalNotificationService->NoteThatPlayerSaidLater();
        AnalyticsBuilder().SetOutcome(m_backPressed ? "back" : text == "Close" ? "close" : "later");
        Stack()->Pop();
    } else {
        return FSWorldBase::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

engine::Task<> FSNotificationPermissionPopup::AskPhone() {
    const bool isGranted = co_await m_services.gameLocalNotificationService->RequestAndroidAuthorization();
    AnalyticsBuilder().SetOutcome(isGranted ? "yes_allow" : "yes_dont_allow");
    m_closePopup = true;
}

void FMNotificationPermissionPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("NotificationContextStringPairings", m_notificationContextStringPairings)("BodyTextField", m_bodyTextField);
}

std::unique_ptr<framework::FlowView> FMNotificationPermissionPopup::CreateFlowView() {
    return std::make_unique<FVNotificationPermissionPopup>(*this);
}

void FMNotificationPermissionPopup::UpdatePopupText(const presentation::GameLocalisationService& localisationService,
                                                    NotificationPermissionPopupContext context) {
    const std::string* occasion = m_notificationContextStringPairings.Find(context);
    if (occasion) m_bodyTextField->Localise({localisationService.GetLocalisedTextFromKey(*occasion)});
}

}  // namespace hud
