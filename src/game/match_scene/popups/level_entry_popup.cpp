#include "game/match_scene/popups/level_entry_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/match_start.h"
#include "game/match_scene/popups/boost_purchase_popup.h"
#include "game/match_scene/popups/more_lives_popup.h"
#include "game/world/pos_or_neg/pos_or_neg_popups.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/events/end_of_content_event.h"

namespace match_scene {

using framework::IFlowMessage;
using framework::WorldHUDTypes;

static const engine::Registered<FMLevelEntryPopup> s_levelEntryPopup;

static bool IsStageNext(const account::EndOfContentService& endOfContent) {
    return endOfContent.IsPlayerParticipatingInEndOfContent() && endOfContent.TryGetActiveEndOfContentEvent();
}

FSLevelEntryPopup::FSLevelEntryPopup(world::WorldSceneServices& services)
    : FSLevelPopupBase(services, *services.objectiveTypeRegister), m_isForStage(IsStageNext(*services.endOfContentService)) {
    m_viewProvider = std::make_unique<FindMatchGameLevelVariantMonoInSceneViewProvider<FMLevelEntryPopup>>(
        *services.stage, services.matchGameManagerService->CurrentLevelParameterProvider()->GetLevelParameters(),
        *services.endOfContentService);
}

engine::Maybe<const match3::LevelData> FSLevelEntryPopup::GetLevelData() const {
    return m_services.matchGameManagerService->GetCurrentLevelData().get();  // the service holds the level's data, too
}

void FSLevelEntryPopup::TryPurchasePreGameBoost(account::InventoryTypeEnum type) {
    OfferBoost<FSWorldBoostPurchasePopup>(*Stack(), m_services, type, {this, &FSLevelEntryPopup::OnBoostPurchased});
}

IFlowMessage::ProcessResult FSLevelEntryPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_levelEntryPopupCloseMessage) {
        Close();
    } else if (message.AsString() == k_playButtonPressedMessage) {
        EnterLevel();
    } else {
        if (message.AsString() == k_posOrNegSocialFeatureInfoMessage && m_services.posOrNegSocialFeatureService)
            Stack()->Push(NewState<world::FSPosOrNegSocialFeaturePopup>());
        return Base::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSLevelEntryPopup::EnterLevel() {
    account::PlayerLivesService& lives = *m_services.playerLivesService;
    if (!lives.LivesRemaining()) {
        Stack()->Push(NewState<FSMoreLivesPopup>(false));
        return;
    }
    const auto spent = SpendSelectedPreGameBoosts();
    BeginMatch(*m_services.matchGameManagerService, *m_services.accountService, lives, *m_services.winStreakService,
               MatchStartReason::Default, GetSelectedPreGameBoosts(), spent);
    SetOutcome("play");
    LoadNewSceneWithTransitionFromActiveFlowState(framework::SceneNames::k_matchGame);
}

void FSLevelEntryPopup::Close() {
    SetOutcome("close");
    Stack()->Pop();
}

// Stages after the last level come and end with their event, also while this popup is open. It closes then, for the player is to
// play only what he was shown.
void FSLevelEntryPopup::StateUpdate_Active() {
    const account::EndOfContentService& endOfContent = *m_services.endOfContentService;
    if (m_isForStage != IsStageNext(endOfContent) || (m_isForStage && !endOfContent.TryGetPlayableEvent())) {
        Close();
        return;
    }
    Base::StateUpdate_Active();
}

void FMLevelEntryPopup::Describe(engine::Fields& f) {
    FMLevelPopupBase::Describe(f);
    f("ConditionalUIs", ConditionalUIs);
    f("MatchEntryButtonText", m_matchEntryButtonText);
}

engine::Maybe<foundation::LocalisedTextLabel> FMLevelEntryPopup::MatchEntryButtonText() const { return m_matchEntryButtonText.Get(); }

std::unique_ptr<framework::FlowView> FMLevelEntryPopup::CreateFlowView() { return std::make_unique<FVLevelEntryPopup>(*this); }

FVLevelEntryPopup::PreferencesList FVLevelEntryPopup::SharedUIPrefs() const {
    return framework::EnumArbitrationManager<WorldHUDTypes, int, bool>::All(4, false, {{WorldHUDTypes::BackgroundFade, 5, true}});
}

void FVLevelEntryPopup::StateFirstEntry_Presenting() {
    m_services->accountService->Account().MatchGameProgress().LevelIndexChangedEvent.Add(this, &FVLevelEntryPopup::OnLevelIndexChanged);
    m_services->endOfContentService->OnEndOfContentStageChange.Add(this, &FVLevelEntryPopup::InitialiseTitleText);
    Base::StateFirstEntry_Presenting();
}

void FVLevelEntryPopup::StateEntry_Presenting() {
    Base::StateEntry_Presenting();
    for (framework::ConditionalUI& part : m_derivedMono.ConditionalUIs)
        part.Refresh(m_services->prerequisitePackageProviderService->DefaultPackage());
    InitialiseTitleText();
}

void FVLevelEntryPopup::InitialiseTitleText() { ShowTitle(*m_derivedMono.MatchEntryButtonText()); }

engine::Routine FVLevelEntryPopup::PresentSequence() {
    co_yield Base::PresentSequence();
    account::WinStreakService& winStreak = *m_services->winStreakService;
    if (!winStreak.WasPreviouslyUnlocked() && winStreak.IsUnlocking() && winStreak.GetTier() == 0) {
        co_yield WinStreakPanel().UnlockSequence();
        winStreak.IncreaseTier();
        m_services->accountService->Account().SaveOnDevice();
        co_yield WinStreakPanel().IncreaseTierSequence();
    }
    co_yield WinStreakPanel().IdleSequence();
}

}  // namespace match_scene
