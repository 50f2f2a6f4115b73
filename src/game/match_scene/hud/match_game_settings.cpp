/*
 * Runs the in-level settings menu, from its messages to the state of its buttons. The flow state
 * either closes the menu, swaps it for the quit popup or passes the message on to the setting
 * toggles. On presenting, the view copies the current audio and haptics settings into the button
 * group, decides which buttons are visible and then rebuilds the layout.
 */
#include "game/match_scene/hud/match_game_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/ui/layout.h"
#include "game/match_scene/popups/level_quit_popup.h"
#include "game/presentation/setting_toggles.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/objectives/objectives_progress.h"
#include "rules/account/game_account_service.h"

namespace match_scene {

using framework::IFlowMessage;
using presentation::GameAudioService;
using enum framework::MatchHUDTypes;

namespace {

const engine::Registered<MatchSettingGroupMono> s_group;
const engine::Registered<FMMatchGameSettings> s_settings;

}  // namespace

IFlowMessage::ProcessResult FSMatchGameSettings::ProcessMessage(const IFlowMessage& message) {
    const std::string& name = message.AsString();
    if (name == k_settingsMessage) {
        // The dismiss type is set on the view before the stack changes, because leaving the state
        // is what makes use of it. The same order holds for the quit popup below.
        SetDismissType(framework::SharedUIDismissType::DismissOnEntry);
        Stack()->Pop();
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (name == k_closeMessage) {
        SetDismissType(framework::SharedUIDismissType::DismissOnExit);
        // Swap puts the popup in the menu's place, so closing the popup does not lead back to this
        // menu.
        Stack()->Swap(NewState<FSLevelQuitPopup>());
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    // The message goes on to the base class whether or not it toggled a setting.
    presentation::TryToggleSetting(message, *m_services.audioService, *m_services.hapticsService);
    return FSMatchBase::ProcessMessage(message);
}

void FSMatchGameSettings::SetDismissType(framework::SharedUIDismissType type) { View()->SetSharedUIDismissType(type); }

void MatchSettingGroupMono::Describe(engine::Fields& f) {
    f("ToggleMusic", m_toggleMusic)("ToggleSFX", m_toggleSFX)("ToggleHaptics", m_toggleHaptics);
    f("GroupAnimator", m_groupAnimator)("QuitLevelButton", m_quitLevelButton);
}

void MatchSettingGroupMono::ToggleGroup(bool turningOn) { m_groupAnimator->GoToState(turningOn ? k_showAnimName : k_hideAnimName); }

void MatchSettingGroupMono::SetHapticsGameObjectActive(bool active) { m_toggleHaptics->Object().SetActive(active); }

void MatchSettingGroupMono::SetQuitLevelGameBtnObjectActive(bool active) { m_quitLevelButton->SetActive(active); }

void FMMatchGameSettings::Describe(engine::Fields& f) {
    f("MatchSettingGroupMono", m_matchSettingGroupMono)("ToggleLayoutGroup", m_toggleLayoutGroup);
}

std::unique_ptr<framework::FlowView> FMMatchGameSettings::CreateFlowView() { return std::make_unique<FVMatchGameSettings>(*this); }

FVMatchGameSettings::PreferencesList FVMatchGameSettings::SharedUIPrefs() const {
    // Enters 0 and false for the HUD's elements in general, and 1 and true for the background fade
    // alone.
    return framework::EnumArbitrationManager<framework::MatchHUDTypes, int, bool>::All(0, false, {{BackgroundFade, 1, true}});
}

void FVMatchGameSettings::StateEntry_Presenting() {
    FVSharedUI::StateEntry_Presenting();
    m_mono.Object().SetActive(true);
    MatchSettingGroupMono& group = m_mono.Group();
    group.ToggleGroup(true);
    // The toggle's `on` means switched off, hence the negation: enabled haptics pass false. The
    // two audio groups already report whether they are muted and need none. Skipping the animation
    // makes the buttons appear in their present state at once.
    group.ToggleHapticsSubButton(!m_services->hapticsService->Enabled(), true);
    group.ToggleMusicSubButton(m_services->audioService->IsGroupMuted(GameAudioService::k_musicGroupID), true);
    group.ToggleSFXSubButton(m_services->audioService->IsGroupMuted(GameAudioService::k_sfxGroupID), true);
    group.SetHapticsGameObjectActive(m_services->hapticsService->IsSupported());
    const bool isNewPlayer =
        m_services->accountService->Account().Ints().GetValueOrDefault(framework::NextSceneProvider::k_diversionsKey) > 0;
    // The button is offered only while there is something to quit: once the objectives are
    // complete it is hidden, and also for an account whose diversions value is above 0.
    group.SetQuitLevelGameBtnObjectActive(!isNewPlayer && !m_services->sessionService->Session().Objectives().IsComplete());
    // Comes last, because the haptics and quit buttons may just have appeared or gone, and the
    // remaining ones have to be arranged without gaps.
    engine::RebuildLayout(m_mono.ToggleLayoutGroup());
}

void FVMatchGameSettings::StateEntry_Dismissing() {
    FVSharedUI::StateEntry_Dismissing();
    m_mono.Group().ToggleGroup(false);
}

}  // namespace match_scene
