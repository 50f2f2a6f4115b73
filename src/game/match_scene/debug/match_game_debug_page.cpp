#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/graphic.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game/match_scene/hud/match_hud.h"
#include "game/match_scene/match_game_scene_mono.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/match_scene/match_game_session_flow.h"
#include "game/match_scene/match_game_session_service.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/framework/roots/app_mono.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session_input.h"
#include "match3/dynamics/matching/match_reduction.h"
#include "match3/dynamics/spawning/regulator_debug_ui.h"
#include "rules/account/progress/hero_mode_service.h"
#include "services/debug/debug_menu_service.h"

namespace match_scene {

namespace {

// Ends, restarts and changes the level that is played, and switches what testers want to see or not to see in it. A switch's colour
// tells how it stands.
class MatchGameDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        const std::string& scene = Object().GetStage().SceneName();
        m_levelEntryButtonObject = nullptr;
        if (scene == framework::SceneNames::k_world)
            m_levelEntryButtonObject =
                foundation::SceneObjectUtils::TryFindSceneObjectByName(Object().GetStage(), k_levelEntryBtnName, true).Get();
        m_toggleLevelEntryButton->Object().SetActive(bool(m_levelEntryButtonObject));
        m_unavailableMessageLabel->Object().SetActive(!m_levelEntryButtonObject);
        if (m_levelEntryButtonObject) Colour(m_toggleLevelEntryButton, m_levelEntryButtonObject->IsActive());
        for (const auto& content : m_matchGameContent) content->SetActive(scene == framework::SceneNames::k_matchGame);

        UpdateDistributionDispositionToggleButton();
        UpdateDistributionRegulatorUIToggleButton();
        UpdateDebugGraphicsToggleButton();
        UpdateAutoPlayUIToggleButton();
        UpdateHeroModeToggleButton();
        UpdateHUDUIToggleButton();
    }

    void Describe(engine::Fields& f) override {
        using Page = MatchGameDebugPage;
        DebugMenuPage::Describe(f);
        f("UnavailableMessageLabel", m_unavailableMessageLabel)("ToggleLevelEntryButton", m_toggleLevelEntryButton);
        f("ToggleDistributionDispositionButton", m_toggleDistributionDispositionButton);
        f("ToggleDistributionRegulatorUIButton", m_toggleDistributionRegulatorUIButton);
        f("ToggleDebugGraphicsButton", m_toggleDebugGraphicsButton)("ToggleAutoPlayButton", m_toggleAutoPlayButton);
        f("ToggleHeroModeButton", m_toggleHeroModeButton)("ToggleHUDUIButton", m_toggleHUDUIButton);
        f("MatchGameContent", m_matchGameContent)("PreGameBoostToggles", m_preGameBoostToggles)("MovesField", m_movesField);

        f("OnLevelEntryTogglePressed", &Page::OnLevelEntryTogglePressed);
        f("OnDistributionDispositionTogglePressed", &Page::OnDistributionDispositionTogglePressed);
        f("OnDistributionRegulatorUITogglePressed", &Page::OnDistributionRegulatorUITogglePressed);
        f("OnDebugGraphicsTogglePressed", &Page::OnDebugGraphicsTogglePressed);
        f("OnAutoPlayUITogglePressed", &Page::OnAutoPlayUITogglePressed)("ToggleHeroModeEnabled", &Page::ToggleHeroModeEnabled);
        f("ResetHeroModeScore", &Page::ResetHeroModeScore)("OnHUDUITogglePressed", &Page::OnHUDUITogglePressed);
        f("ApplyMovesToSession", &Page::ApplyMovesToSession);
        f("OnWinButtonPressed", &Page::OnWinButtonPressed)("OnLoseButtonPressed", &Page::OnLoseButtonPressed);
        f("OnQuitButtonPressed", &Page::OnQuitButtonPressed)("OnRestartButtonPressed", &Page::OnRestartButtonPressed);
        f("OnShuffleNoSpecialsButtonPressed", &Page::RequestShuffle)("OnShuffleWithSpecialsButtonPressed", &Page::RequestShuffle);
        f("OnDeployPreGameBoostsButtonPressed", &Page::OnDeployPreGameBoostsButtonPressed);
    }

protected:
    void OnCreated() override {
        m_movesField->Changed().Add(this, &MatchGameDebugPage::SetMoves);
        SetMoves(m_movesField->Text());
    }

private:
    static constexpr const char* k_levelEntryBtnName = "LevelEntryButton";
    static constexpr const char* k_distributionRegulatorUIResourcesPath = "Debug/DistributionRegulatorDebugUI";

    static void ClosePage() { foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu(); }
    static engine::Maybe<MatchGameSessionService> SessionService() {
        const auto scene = MatchGameSceneMono::Instance();
        return scene ? scene->Services().sessionService : nullptr;
    }
    // The session of the level that is played; none before the level is set up.
    static engine::Maybe<match3::MatchGameSession> GetMatchGameSession() {
        const auto service = SessionService();
        return service && service->IsInitialised() ? &service->Session() : nullptr;
    }

    // Colours a button by its switch: green for on, red for off, grey where the present scene lacks what it switches.
    static void Colour(const engine::Ref<engine::Button>& button, std::optional<bool> isOn) {
        const engine::Colour colour = !isOn   ? engine::Colour{0.5f, 0.5f, 0.5f, 1}
                                      : *isOn ? engine::Colour{0, 1, 0, 1}
                                              : engine::Colour{1, 0, 0, 1};
        button->Object().Find<engine::Graphic>()->SetColour(colour);
        button->SetInteractable(isOn.has_value());
    }

    void OnLevelEntryTogglePressed() {
        if (!m_levelEntryButtonObject) return;
        m_buttonIsActive = !m_levelEntryButtonObject->IsActive();
        m_levelEntryButtonObject->SetActive(m_buttonIsActive);
        Colour(m_toggleLevelEntryButton, m_buttonIsActive);
    }

    void OnDistributionDispositionTogglePressed() {
        match3::EDSAMatchReduction::SetMasterEnable(!match3::EDSAMatchReduction::MasterEnable());
        UpdateDistributionDispositionToggleButton();
    }
    void UpdateDistributionDispositionToggleButton() {
        Colour(m_toggleDistributionDispositionButton, match3::EDSAMatchReduction::MasterEnable());
    }

    engine::Maybe<match3::DistributionRegulatorDebugUI> TryFindDistributionRegulatorUI() const {
        const auto found = Object().GetStage().Find<match3::DistributionRegulatorDebugUI>();
        return found && found->Object().IsActiveInHierarchy() ? found : nullptr;
    }
    void TryLoadDistributionRegulatorUI() const {
        const auto original = GetEngine().GetAssets().Load<engine::Template>(k_distributionRegulatorUIResourcesPath);
        if (original) Object().GetStage().Create(*original);
    }
    void OnDistributionRegulatorUITogglePressed() {
        if (const auto shown = TryFindDistributionRegulatorUI()) {
            shown->Object().DestroyNow();
        } else {
            TryLoadDistributionRegulatorUI();
        }
        UpdateDistributionRegulatorUIToggleButton();
    }
    void UpdateDistributionRegulatorUIToggleButton() {
        Colour(m_toggleDistributionRegulatorUIButton, bool(TryFindDistributionRegulatorUI()));
    }

    static engine::Maybe<match3::IDebugDrawer> TryGetDebugDrawer() {
        const auto service = SessionService();
        return service ? service->DebugDrawer() : nullptr;
    }
    void OnDebugGraphicsTogglePressed() {
        if (const auto drawer = TryGetDebugDrawer()) drawer->SetEnabled(!drawer->Enabled());
        UpdateDebugGraphicsToggleButton();
    }
    void UpdateDebugGraphicsToggleButton() {
        const auto drawer = TryGetDebugDrawer();
        Colour(m_toggleDebugGraphicsButton, drawer ? std::optional(drawer->Enabled()) : std::nullopt);
    }

    void OnAutoPlayUITogglePressed() {
        const bool isOn = MatchGameSessionAdapter::s_UseAutoPlayInput = !MatchGameSessionAdapter::s_UseAutoPlayInput;
        if (const auto session = GetMatchGameSession()) {
            if (auto* const input = dynamic_cast<match3::MGSISwitchable*>(&session->Input()))
                input->SetActiveInputIndex(isOn ? MatchGameSessionAdapter::k_autoPlayInputIndex : 0);
        }
        UpdateAutoPlayUIToggleButton();
    }
    void UpdateAutoPlayUIToggleButton() { Colour(m_toggleAutoPlayButton, MatchGameSessionAdapter::s_UseAutoPlayInput); }

    static account::HeroModeService& HeroMode() { return *framework::AppMono::Service<account::HeroModeService>(); }
    void ToggleHeroModeEnabled() {
        HeroMode().DebugSetHeroModeEnabled(!HeroMode().IsActive());
        UpdateHeroModeToggleButton();
    }
    void ResetHeroModeScore() {
        HeroMode().DebugResetHeroModeScore();
        debug::MenuNote::Show(Object().GetStage(), "The hero score begins anew.");
    }
    void UpdateHeroModeToggleButton() { Colour(m_toggleHeroModeButton, HeroMode().IsActive()); }

    void OnHUDUITogglePressed() {
        if (const auto hud = Object().GetStage().Find<MatchHUDMono>()) hud->Object().SetActive(!hud->Object().IsActive());
        UpdateHUDUIToggleButton();
    }
    void UpdateHUDUIToggleButton() {
        const auto hud = Object().GetStage().Find<MatchHUDMono>();
        Colour(m_toggleHUDUIButton, hud ? std::optional(hud->Object().IsActiveInHierarchy()) : std::nullopt);
    }

    void SetMoves(const std::string& text) { m_moves = engine::ParseInt(engine::Trim(text)).value_or(m_moves); }
    void ApplyMovesToSession() {
        const auto session = GetMatchGameSession();
        if (!session) return;
        session->SetMoves(m_moves);
        debug::MenuNote::Show(Object().GetStage(), "Moves left now: " + std::to_string(session->Moves()));
    }

    void OnWinButtonPressed() { EndSession(&match3::MatchGameSession::Win); }
    void OnLoseButtonPressed() { EndSession(&match3::MatchGameSession::Lose); }
    void EndSession(void (match3::MatchGameSession::*end)()) {
        const auto session = GetMatchGameSession();
        if (!session) return;
        (*session.*end)();
        ClosePage();
    }

    void OnQuitButtonPressed() { SendMessageToFSMatchGameSession(FSMatchGameSession::k_debugLevelQuitButtonPressed); }
    void OnRestartButtonPressed() { SendMessageToFSMatchGameSession(FSMatchGameSession::k_debugLevelRestartButtonPressed); }
    // Sends the message to the state that plays the level. While a popup covers the level, the message is dropped.
    void SendMessageToFSMatchGameSession(const char* message) {
        if (const auto scene = MatchGameSceneMono::Instance(); scene && GetMatchGameSession()) {
            auto* const state = dynamic_cast<FSMatchGameSession*>(scene->GetFlowStack().Top().Get());
            if (state && state->CurrentState() == framework::FlowStateFSMStateEnum::Active)
                state->ReceiveMessage(std::make_shared<framework::StringFlowMessage>(message));
        }
        ClosePage();
    }

    // Asks the board to shuffle its pieces; what becomes of special pieces is up to the board.
    void RequestShuffle() {
        if (const auto session = GetMatchGameSession()) session->Grid().TryRequestShuffle();
        ClosePage();
    }

    void OnDeployPreGameBoostsButtonPressed() {
        if (!TryDeploySelectedPreGameBoosts()) foundation::LogUtils::ErrorLog("Could not deploy all pre-game boosts.");
        ClosePage();
    }
    bool TryDeploySelectedPreGameBoosts() const {
        const auto session = GetMatchGameSession();
        return session &&
               PreGameBoostEntityPlacer(*session, PreGameBoostEntityPlacerTypeEnum::PreGameBoost).TryPlace(GetSelectedPreGameBoosts());
    }
    engine::List<account::PreGameBoostType> GetSelectedPreGameBoosts() const {
        using enum account::PreGameBoostType;
        engine::List<account::PreGameBoostType> selected;
        std::size_t place = 0;
        for (const auto type : {PreGameBoostLineBomb, PreGameBoostAreaBomb, PreGameBoostColourBomb}) {
            if (place < m_preGameBoostToggles.size() && m_preGameBoostToggles[place]->IsOn()) selected.Add(type);
            ++place;
        }
        return selected;
    }

    engine::Ref<engine::Label> m_unavailableMessageLabel;
    engine::Ref<engine::Button> m_toggleLevelEntryButton, m_toggleDistributionDispositionButton, m_toggleDistributionRegulatorUIButton,
        m_toggleDebugGraphicsButton, m_toggleAutoPlayButton, m_toggleHeroModeButton, m_toggleHUDUIButton;
    engine::List<engine::Ref<engine::SceneObject>> m_matchGameContent;  // makes sense only in a level
    engine::List<engine::Ref<engine::Toggle>> m_preGameBoostToggles;
    engine::Ref<engine::TextField> m_movesField;

    engine::Ref<engine::SceneObject> m_levelEntryButtonObject;
    bool m_buttonIsActive = false;
    int m_moves = 0;
};

const engine::Registered<MatchGameDebugPage> s_matchGameDebugPage;

}  // namespace

}  // namespace match_scene
