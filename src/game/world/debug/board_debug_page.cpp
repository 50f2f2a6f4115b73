/*
 * Gives testers their controls for playing the board, and keeps those controls in step with the
 * services behind them. Opening the page reads the present state into the buttons and sliders,
 * provided that a world scene exists; the handlers then change that state and refresh what they
 * touched. The board test has no flag of its own: it counts as running while the bot is enabled
 * and its exclusive property mode is set, so starting and ending it must change both.
 */
#include "game/world/debug/board_debug_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "game/framework/game_transition_service.h"
#include "game/world/autobot/board_auto_bot.h"
#include "game/world/flow/world_idle.h"
#include "game/world/world_scene_mono.h"
#include "kit/debug/menu_note.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/data/board_records.h"
#include "rules/board/runtime/board_service.h"
#include "services/debug/debug_menu_service.h"

namespace world {

namespace {

const engine::Registered<BoardDebugPage> s_boardDebugPage;

}  // namespace

void BoardDebugPage::Describe(engine::Fields& f) {
    using Self = BoardDebugPage;
    DebugMenuPage::Describe(f);
    f("AutoBotDebugPage", m_autoBotDebugPage)("AutoBotSlider", m_autoBotSlider)("UnavailableMessageLabel", m_unavailableMessageLabel);
    f("DebugDiceMonoTemplate", m_debugDiceMonoTemplate)("DebugDiceBtn", m_debugDiceBtn);
    f("DebugBoardGameBiasingBtn", m_debugBoardGameBiasingBtn)("BoardTestPanel", m_boardTestPanel);
    f("BoardNameLabel", m_boardNameLabel)("BoardTestButtonLabel", m_boardTestButtonLabel)("BoardSlider", m_boardSlider);
    f("ToggleDebugDice", &Self::ToggleDebugDice)("ToggleBoardBiasingService", &Self::ToggleBoardBiasingService);
    f("ToggleAutoBot", &Self::ToggleAutoBot)("OnBoardTestButtonPressed", &Self::OnBoardTestButtonPressed);
    f("SkipToNearEndOfLastBoard", &Self::SkipToNearEndOfLastBoard);
}

void BoardDebugPage::OnCreated() {
    m_autoBotSlider->Changed().Add(this, &BoardDebugPage::OnAutoBotSliderChanged);
    m_boardSlider->Changed().Add(this, &BoardDebugPage::SetBoardIndex);
}

void BoardDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    const bool isOnBoard = static_cast<bool>(WorldSceneMono::Instance());
    m_unavailableMessageLabel->SetActive(!isOnBoard);
    m_autoBotDebugPage.SetUIVisibility(isOnBoard);
    m_debugDiceBtn.SetVisibility(isOnBoard);
    m_debugBoardGameBiasingBtn.SetVisibility(isOnBoard);
    m_boardTestPanel->SetActive(isOnBoard);
    // The rest only fills in controls that have just been hidden, so it is skipped off the board.
    if (!isOnBoard) return;

    m_autoBotSlider->SetValue(static_cast<float>(m_autoBotDebugPage.AutoBot().TargetRolls));
    m_debugDiceBtn.SetState(m_debugDiceMono && m_debugDiceMono->IsActive());
    UpdateBoardBiasingButton();
    InitBoardTestPanel();
}

void BoardDebugPage::ToggleDebugDice() {
    // The dice are made at the first press and start inactive, so the toggle below turns them on
    // with that same press.
    if (!m_debugDiceMono) CreateDebugDice();
    m_debugDiceMono->SetActive(!m_debugDiceMono->IsActive());
    m_debugDiceBtn.SetState(m_debugDiceMono->IsActive());
}

void BoardDebugPage::CreateDebugDice() {
    engine::Stage& stage = Object().GetStage();
    // The dice hang below the object of FMWaitForWorldSceneInput, so the stage must contain one
    // before this is called.
    m_debugDiceMono = stage.Create(*m_debugDiceMonoTemplate, &stage.Find<FMWaitForWorldSceneInput>()->Object());
    m_debugDiceMono->SetActive(false);
}

void BoardDebugPage::ToggleBoardBiasingService() {
    using enum board::BiasingLevelEnum;
    auto& boardActions = *framework::AppMono::Service<board::BoardActionService>();
    const board::BiasingLevelEnum level = boardActions.BiasingLevel();
    // Essential goes up to Full, and a level above Essential comes down to it; a lower level stays
    // as it is, since std::min picks the smaller. The choice is written to DebugBiasingLevel but
    // read back through BiasingLevel(), so the button shows the level that the service reports.
    boardActions.DebugBiasingLevel = level == Essential ? Full : std::min(level, Essential);
    UpdateBoardBiasingButton();
}

void BoardDebugPage::UpdateBoardBiasingButton() {
    m_debugBoardGameBiasingBtn.SetState(framework::AppMono::Service<board::BoardActionService>()->BiasingLevel() ==
                                        board::BiasingLevelEnum::Full);
}

void BoardDebugPage::InitBoardTestPanel() {
    const int boardIndex = framework::AppMono::Service<account::GameAccountService>()->Account().Board().GetBoardIndex();
    UpdateBoardTestButtonLabel();
    // Board indices start at 0, so 20 boards give a range of 0 to 19. The range is set before the
    // value, so that the index is placed on the right scale.
    m_boardSlider->SetRange(0, static_cast<float>(framework::AppMono::Service<board::BoardInfoService>()->BoardCount() - 1));
    m_boardSlider->SetValue(static_cast<float>(boardIndex));
    // Called directly so that the board's name is filled in without relying on the slider to
    // report a change, for instance when it already stood at this value.
    SetBoardIndex(m_boardSlider->Value());
}

void BoardDebugPage::SetBoardIndex(float boardIndex) {
    // The fraction is dropped, so 3.7 names board 3. StartBoardTest casts the same way, which
    // keeps the name shown and the board started the same.
    const auto board = framework::AppMono::Service<board::BoardInfoService>()->LoadBoardInfo(static_cast<int>(boardIndex));
    auto& texts = framework::AppMono::Service<presentation::GameLocalisationService>()->LocalisationManager().TextLocalisationManager();
    m_boardNameLabel->SetText(texts.LookupString(board->CityCollectionInfo().NameLocKey));
}

// Neither condition is enough alone: the bot can also be switched on for ordinary play, with the
// exclusive mode off.
bool BoardDebugPage::IsBoardTestRunning() { return BoardAutoBot::GetExclusivePropertyMode() && m_autoBotDebugPage.IsAutoBotEnabled(); }

void BoardDebugPage::UpdateBoardTestButtonLabel() { m_boardTestButtonLabel->SetText(IsBoardTestRunning() ? "STOP" : "START"); }

void BoardDebugPage::ToggleAutoBot() {
    // A running test has to end by its own path, which clears the exclusive mode as well. Were
    // only the bot switched off, the mode would stay set, and switching the bot on again would
    // count as a test.
    if (IsBoardTestRunning()) return OnBoardTestButtonPressed();
    m_autoBotDebugPage.ToggleAutoBot();
}

void BoardDebugPage::OnBoardTestButtonPressed() {
    if (!IsBoardTestRunning()) return StartBoardTest();
    BoardAutoBot::SetExclusivePropertyMode(false);
    // A running test implies that the bot is enabled, so toggling is sure to switch it off here.
    m_autoBotDebugPage.ToggleAutoBot();
    UpdateBoardTestButtonLabel();
}

void BoardDebugPage::StartBoardTest() {
    foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu();
    const int boardIndex = static_cast<int>(m_boardSlider->Value());
    const auto board = framework::AppMono::Service<board::BoardInfoService>()->LoadBoardInfo(boardIndex);
    // Starts a new save on the chosen board, before the scene is loaded below. This needs a world
    // scene, which the test panel has while it is shown.
    WorldSceneMono::Instance()->Services().boardService->SetBoardIndexAndStartNewBoardSave(boardIndex, *board);
    m_autoBotDebugPage.EnableAutoBot();
    BoardAutoBot::SetExclusivePropertyMode(true);
    // Loaded last, once the board, the bot and its mode are set. The bot outlives scenes, so it
    // carries on in the new one.
    framework::AppMono::Service<framework::GameTransitionService>()->LoadSceneWithTransition(framework::SceneNames::k_world);
}

// Moves the player to the last board, empties both portfolios and then fills the property
// portfolio level by level, passing over deeds already held at the current level. The count of
// deeds still needed is checked before each one is added: with 3 left one is added, with 2 left
// another, and with 1 left the remaining tiles are skipped.
engine::Task<> BoardDebugPage::SkipToNearEndOfLastBoard() {
    auto& accounts = *framework::AppMono::Service<account::GameAccountService>();
    auto& boards = *framework::AppMono::Service<board::BoardInfoService>();
    account::GameAccount& account = accounts.Account();
    const int lastBoard = boards.BoardCount() - 1;
    const board::IBoardInfo& board = *boards.LoadBoardInfo(lastBoard);

    account.Board().SetBoardIndex(lastBoard);
    account.BuildingPortfolio().ClearAll();
    account::GameAccountPropertyPortfolio& portfolio = account.PropertyPortfolio();
    portfolio.ClearAllData(board);
    // Saves the cleared account before any deed is added. The loop resumes after this wait with
    // the references taken above, so the account and the board must still be the same objects
    // then.
    co_await accounts.Account().SaveOnDevice();

    for (int level = 0; level < board.TargetPropertyLevel(); ++level) {
        // Consolidation belongs between levels, not before the first: a target level of 3 runs
        // levels 0, 1 and 2 and consolidates twice.
        if (level > 0) portfolio.ConsolidateCompletedBoard(board);
        for (int tile = 0; tile < board.TileCount(); ++tile) {
            const auto property = board.TryGetPropertyInfo(tile);
            // Tiles that carry no property give an empty result here and are passed over.
            const bool isMissing = property && !portfolio.HasPropertyAtCurrentLevel(*property);
            if (isMissing && portfolio.PropertiesUntilCompletion(board) > 1) portfolio.TryAddProperty(*property, "debug");
        }
    }
    debug::MenuNote::Show(Object().GetStage(), "The player has all deeds of the last board but one.");
}

}  // namespace world
