/*
 * Shows a lost level with its objectives ticked or crossed, and takes the player on to a retry or
 * out of the match. Buttons arrive as messages; a handler only notes the scene to go to, and the
 * next active update loads it. Leaving may first have to wait for work behind a facade, whose
 * callback then notes the scene. The view draws its data from the session that has just ended,
 * which must therefore still be there while the popup is up.
 */
#include "match_scene/level_lost_popup.h"

#include "account/player_lives_service.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "foundation/texts/localised_text_label.h"
#include "foundation/work_facade/work_facade_service.h"
#include "match_scene/lives_popups.h"
#include "match_scene/match_game_session_adapter.h"
#include "match_scene/match_start.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

static const engine::Registered<FMLevelLostPopup> s_levelLostPopup;

void FMLevelPopupBase::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("ObjectivesUIMono", m_objectivesUIMono);
}

FSLevelLostPopup::FSLevelLostPopup(MatchGameSceneServices& services) : FSLevelPopupBase(services, *services.objectiveTypeRegister) {
    m_viewProvider = std::make_unique<FindMatchGameLevelVariantMonoInSceneViewProvider<FMLevelLostPopup>>(services);
}

const match3::LevelData& FSLevelLostPopup::GetLevelData() const { return m_services.sessionService->Adapter().LevelData(); }

// Not when a popup above it has closed: by then a new life may be promised.
void FSLevelLostPopup::StateFirstEntry_Active() {
    Base::StateFirstEntry_Active();
    m_services.playerLivesService->ApplyLifeDeductionPromise(false);
}

IFlowMessage::ProcessResult FSLevelLostPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_levelLostPopupDismissedMessage) {
        // The exchange returns the old value, so the first dismissal is acted on and later ones
        // are swallowed, still reported as handled. Otherwise a second press could start the
        // facade's work twice.
        if (!std::exchange(m_closeRequested, true)) OnCloseRequested();
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == k_levelRetryButtonPressedMessage) {
        if (m_services.playerLivesService->LivesRemaining()) {
            HandleRetry(MatchStartReason::FromRetry);
        } else {
            // The popup stays beneath this one, so closing the new one brings the player back to
            // the choice between retry and close.
            Stack()->Push(NewState<FSNoMoreLivesPopupMatchGame>());
        }
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    return Base::ProcessMessage(message);
}

void FSLevelLostPopup::HandleRetry(MatchStartReason reason) {
    // The match is begun here, before the scene is loaded anew, so that its reason is known to be
    // a retry and not a default start.
    BeginMatch(*m_services.matchGameManagerService, *m_services.accountService, *m_services.playerLivesService,
               *m_services.winStreakService, reason);
    SetOutcome("retry");
    m_sceneToLoad = framework::SceneNames::k_matchGame;
}

void FSLevelLostPopup::OnCloseRequested() {
    SetOutcome("close");
    // Asked once and copied into the callback, so the destination is the one that held when the
    // player closed the popup.
    const std::string next = m_services.nextSceneProvider->GetPostMatchSceneName();
    const auto facade = m_services.workFacadeService;
    if (!facade || !facade->IsWorkRequired()) {
        m_sceneToLoad = next;
        return;
    }
    facade->SetAutoReleaseFacade(true);
    // The work may outlast this state. The callback holds a Ref and tests it, and does nothing if
    // the state is gone.
    facade->StartWork(2, [self = engine::Ref(this), next] {
        if (self) self->m_sceneToLoad = next;
    });
}

void FSLevelLostPopup::StateUpdate_Active() {
    // An empty name means that no scene is due yet.
    if (m_sceneToLoad.empty()) {
        Base::StateUpdate_Active();
    } else {
        // The exchange empties the name as it is passed on, so one request leads to one load.
        LoadNewSceneWithTransitionFromActiveFlowState(std::exchange(m_sceneToLoad, {}));
    }
}

void FMLevelLostPopup::Describe(engine::Fields& f) {
    FMLevelPopupBase::Describe(f);
    f("TitleText", m_titleText);
}

engine::Maybe<foundation::LocalisedTextLabel> FMLevelLostPopup::TitleText() const { return m_titleText.Get(); }

std::unique_ptr<framework::FlowView> FMLevelLostPopup::CreateFlowView() { return std::make_unique<FVLevelLostPopup>(*this); }

FVLevelLostPopup::PreferencesList FVLevelLostPopup::SharedUIPrefs() const { return {{BackgroundFade, 1, true}, {Currency, 1, false}}; }

void FVLevelLostPopup::Init(const match3::LevelData& level, const match3::IObjectiveTypeRegister& objectiveTypes) {
    // The base must go first: it creates the objectives view in which the next call looks up the
    // elements to mark.
    FVLevelPopupBase::Init(level, objectiveTypes);
    SetObjectivesCompletionStatus(m_services->sessionService->Session().Objectives());
}

void FVLevelLostPopup::StateEntry_Presenting() {
    FVLevelPopupBase::StateEntry_Presenting();
    const account::EndOfContentService& endOfContent = *m_services->endOfContentService;
    // A player in the end of content sees the stage number instead of the level number; with a
    // level index of 12, everyone else gets the level header with 12.
    if (endOfContent.IsPlayerParticipatingInEndOfContent()) {
        m_mono.TitleText()->LocaliseWithKey("Header[StageNum]", {endOfContent.GetStageIndex()});
    } else {
        m_mono.TitleText()->LocaliseWithKey("Header[LevelNum]", {m_services->sessionService->LevelParameters().levelIndex});
    }
}

}  // namespace match_scene
