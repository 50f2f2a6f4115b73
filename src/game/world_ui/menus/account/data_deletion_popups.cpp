#include "game/world_ui/menus/account/data_deletion_popups.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/world_ui/menus/account/social_link_screen.h"
#include "services/settings/connectivity_service.h"

namespace world_ui {

static const engine::Registered<FMDeleteDataWarningPopup> s_deleteDataWarningPopup;
static const engine::Registered<FMDeleteDataRequestPopup> s_deleteDataRequestPopup;
static const engine::Registered<FMOfflineDeletionInfoPopup> s_offlineDeletionInfoPopup;

static constexpr const char* k_dataDeletionScene = "DataDeletionScene";

bool FSDeleteDataWarningPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text != "DeleteButtonPressed") return false;
    if (m_services.connectivityService->ConnectivityService().ConnectionStatus()) {
        Stack()->Swap(NewState<FSDeleteDataRequestPopup>());
    } else {
        Stack()->Swap(NewState<presentation::FSNoInternetConnectionPopup>());
    }
    return true;
}

void FMDeleteDataRequestPopup::Describe(engine::Fields& f) {
    FMMenuPopup::Describe(f);
    f("InProgressGraphics", InProgressGraphics)("FailedGraphics", FailedGraphics)("TokenExpiredGraphics", TokenExpiredGraphics);
    f("MinimumDisplayTime", MinimumDisplayTime);
}

void FMDeleteDataRequestPopup::SetupView(State state) const {
    ShowOneFace({&InProgressGraphics, &FailedGraphics, &TokenExpiredGraphics}, static_cast<std::size_t>(state));
}

void FSDeleteDataRequestPopup::StateEntry_Attaching() {
    Mono().SetupView(FMDeleteDataRequestPopup::State::InProgress);
    FSMenu::StateEntry_Attaching();
}

void FSDeleteDataRequestPopup::StateFirstEntry_Active() {
    FSMenu::StateFirstEntry_Active();
    m_minimumDisplay = engine::GameSeconds(static_cast<float>(Mono().MinimumDisplayTime));
    compliance::PlayerDataDeletionService& deletion = *m_services.playerDataDeletionService;
    deletion.OnDataDeletionCompleted.Add(this, &FSDeleteDataRequestPopup::OnDataDeletionCompleted);
    if (deletion.HasAnyRequestBeenMade()) {
        deletion.ResumeDeleteData();
    } else {
        deletion.DeleteData();
    }
}

void FSDeleteDataRequestPopup::OnDataDeletionCompleted(Result result) {
    m_services.playerDataDeletionService->OnDataDeletionCompleted.Remove(this, &FSDeleteDataRequestPopup::OnDataDeletionCompleted);
    Conclude(result);
}

engine::Task<> FSDeleteDataRequestPopup::Conclude(Result result) {
    co_await *m_minimumDisplay;
    if (result == Result::Succeeded) {
        if (!m_services.transitionService->IsLoading()) LoadNewSceneWithTransition(k_dataDeletionScene);
    } else if (m_isClosed) {
        co_return;
    } else if (!m_services.connectivityService->ConnectivityService().ConnectionStatus()) {
        Stack()->Swap(NewState<presentation::FSNoInternetConnectionPopup>());
    } else {
        using State = FMDeleteDataRequestPopup::State;
        Mono().SetupView(result == Result::Failed ? State::Failed : State::TokenExpired);
    }
}

bool FSDeleteDataRequestPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text == "Close") {
        Stack()->Pop();
    } else if (text == "SignInButtonPressed") {
        const social::SocialLoginAttempt attempt{.isFullSignIn = false, .signInContext = social::SocialSignInContext::DataDeletionRequest};
        Stack()->Swap(NewState<FSSocialLinkScreen>(nullptr, attempt, /*shouldHideDarkeningLayer*/ false));
    } else {
        return false;
    }
    m_isClosed = true;
    return true;
}

bool FSOfflineDeletionInfoPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text != "OkayButtonPressed") return false;
    LoadNewSceneWithTransitionFromActiveFlowState(k_dataDeletionScene);
    return true;
}

}  // namespace world_ui
