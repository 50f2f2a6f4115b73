#include "game/match_scene/popups/level_quit_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/popups/level_loss_summary.h"
#include "game/match_scene/popups/level_lost_popup.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "match3/core/grid/grid.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace match_scene {

using framework::IFlowMessage;

static const engine::Registered<FMLevelQuitPopup> s_levelQuitPopup;

IFlowMessage::ProcessResult FSLevelQuitPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_quitLevelButtonPressed) {
        if (TryShowNextLossSummary()) return FSMatchBase::ProcessMessage(message);
        AnalyticsBuilder().SetOutcome("quit");
        m_services.sessionService->OnMatchEnded(MatchOutcome::Quit);
        Stack()->Swap(NewState<FSLevelLostPopup>());
    } else if (message.AsString() == k_quitLevelPopupDismissed) {
        AnalyticsBuilder().SetOutcome("close");
        Stack()->Pop();
    } else {
        return FSMatchBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

bool FSLevelQuitPopup::TryShowNextLossSummary() {
    const auto view = View();
    return view && view->TryShowNextLossSummary();
}

void FMLevelQuitPopup::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("LifeContainer", m_lifeContainer)("InfiniteLifeContainer", m_infiniteLifeContainer)("LivesPanel", m_livesPanel);
    f("LevelLossSummaryContainer", m_levelLossSummaryContainer)("MessageText", m_messageText);
    f("FiniteLivesMessageKey", m_finiteLivesMessageKey)("InfiniteLivesMessageKey", m_infiniteLivesMessageKey);
    f("TrialMessageKey", m_trialMessageKey);
    f("LevelLossSummaryMono", m_levelLossSummaryMono);
}

void FMLevelQuitPopup::ShowLives(bool areInfinite, bool isTrial) {
    m_lifeContainer->SetActive(!areInfinite && !isTrial);
    m_infiniteLifeContainer->SetActive(areInfinite && !isTrial);
    const std::string& message = isTrial ? m_trialMessageKey : areInfinite ? m_infiniteLivesMessageKey : m_finiteLivesMessageKey;
    if (m_messageText->LocalisedKey() != message) m_messageText->LocaliseWithKey(message);
}

void FMLevelQuitPopup::ShowLossSummary(bool isShown) {
    m_livesPanel->SetActive(!isShown);
    m_levelLossSummaryContainer->SetActive(isShown);
}

engine::Maybe<LevelLossSummaryMono> FMLevelQuitPopup::LevelLossSummary() const { return m_levelLossSummaryMono.Get(); }

std::unique_ptr<framework::FlowView> FMLevelQuitPopup::CreateFlowView() { return std::make_unique<FVLevelQuitPopup>(*this); }

FVLevelQuitPopup::FVLevelQuitPopup(FMLevelQuitPopup& mono) : FVMatchBase(mono), m_derivedMono(mono) {}
FVLevelQuitPopup::~FVLevelQuitPopup() = default;

void FVLevelQuitPopup::StateEntry_Presenting() {
    FVMatchBase::StateEntry_Presenting();
    m_derivedMono.ShowLossSummary(false);
    ShowLives();
    m_levelLossSummaryView.Reset(*m_services->levelLossInformationProvider);
}

// Shows the lives anew in each frame: endless lives may end while the player thinks about leaving.
void FVLevelQuitPopup::StateUpdate_Interactive() {
    FVMatchBase::StateUpdate_Interactive();
    ShowLives();
}

void FVLevelQuitPopup::ShowLives() {
    m_derivedMono.ShowLives(m_services->playerLivesService->IsInfiniteLivesActive(), m_services->matchGameManagerService->IsTrial());
}

bool FVLevelQuitPopup::TryShowNextLossSummary() {
    if (!m_levelLossSummaryView.TryShowNextItem(m_derivedMono.LevelLossSummary())) return false;
    m_derivedMono.ShowLossSummary(true);
    return true;
}

}  // namespace match_scene
