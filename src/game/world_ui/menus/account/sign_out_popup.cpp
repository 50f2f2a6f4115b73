#include "game/world_ui/menus/account/sign_out_popup.h"

#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/account_preparation.h"
#include "game/framework/game_transition_service.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/world_ui/menus/settings/world_settings_screen.h"
#include "rules/account/game_account_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/social/game_social_service.h"
#include "services/settings/connectivity_service.h"

namespace world_ui {

static const engine::Registered<FMSocialSignOutPopup> s_socialSignOutPopup;

void FMSocialSignOutPopup::Describe(engine::Fields& f) {
    FMMenuPopup::Describe(f);
    f("WarningGraphics", WarningGraphics)("ConfirmationGraphics", ConfirmationGraphics)("UnsavedGraphics", UnsavedGraphics);
    f("Buttons", Buttons)("BusyMarker", BusyMarker);
}

void FMSocialSignOutPopup::SetupView(State state) const {
    ShowOneFace({&WarningGraphics, &ConfirmationGraphics, &UnsavedGraphics}, static_cast<std::size_t>(state));
}

void FMSocialSignOutPopup::ShowBusy(bool isBusy) const {
    BusyMarker->SetActive(isBusy);
    for (const auto& button : Buttons) button->SetActive(!isBusy);
}

void FSSocialSignOutPopup::StateEntry_Attaching() {
    Mono().SetupView(m_state);
    Mono().ShowBusy(false);
    FSMenu::StateEntry_Attaching();
}

void FSSocialSignOutPopup::StateExit_Detaching() {
    FSMenu::StateExit_Detaching();
    if (m_playerConfirmed) LoadWorldScene();
}

bool FSSocialSignOutPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text == "CloseButtonPressed") {
        Stack()->Swap(NewState<FSWorldSettingsScreen>());
    } else if (text != "ConfirmButtonPressed") {
        return false;
    } else if (m_state == FMSocialSignOutPopup::State::Warning) {
        Stack()->Swap(NewState<FSSocialSignOutPopup>(FMSocialSignOutPopup::State::Confirmation));
    } else {
        SignOut();
    }
    return true;
}

engine::Task<bool> FSSocialSignOutPopup::IsPlaySent() {
    const auto sending = m_services.conflictService->SendPlay();
    co_await engine::WhenAny(sending, engine::GameSeconds(k_longestSendSeconds));
    co_return sending.Status() == engine::TaskStatus::Done&& sending.Result();
}

framework::FlowState& FSSocialSignOutPopup::WhatKeepsHim() {
    const bool isOnline = m_services.connectivityService->ConnectivityService().ConnectionStatus();
    if (isOnline) return NewState<FSSocialSignOutPopup>(FMSocialSignOutPopup::State::Unsaved);
    return NewState<presentation::FSNoInternetConnectionPopup>();
}

engine::Task<> FSSocialSignOutPopup::SignOut() {
    TryBusy();
    Mono().ShowBusy(true);
    const bool isPlaySafe = m_state == FMSocialSignOutPopup::State::Unsaved || co_await IsPlaySent();
    const bool hasPlayedElsewhere = m_services.conflictService->ShouldEnterConflictResolutionFlow();
    m_playerConfirmed = isPlaySafe && !hasPlayedElsewhere;
    const auto signingOut = m_playerConfirmed ? m_services.gameSocialService->SignOut() : engine::CompletedTask();
    co_await engine::WhenAny(signingOut);
    co_await engine::NextFrame();  // TryBusy takes effect only in the next frame, and TryUnbusy has to come after that
    TryUnbusy();
    if (hasPlayedElsewhere) {
        Stack()->Pop();  // the board asks the player which game he keeps
        co_return;
    }
    if (!m_playerConfirmed) {
        Stack()->Swap(WhatKeepsHim());
        co_return;
    }
    if (signingOut.Status() != engine::TaskStatus::Done) Mono().ShowBusy(false);
    signingOut.Result();  // throws after a failure: the popup stays open, and the account as it is
    m_services.accountPreparation->BeginNewGame();
    // No levels come before the board, in later starts either: the next player's own game may wait for his sign-in.
    account::GameAccount& account = m_services.accountService->Account();
    account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
    account.SaveOnDevice();
    Stack()->Pop();
}

}  // namespace world_ui
