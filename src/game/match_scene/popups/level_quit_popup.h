#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "game/match_scene/popups/level_loss_summary.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// Asks whether the player really wants to give up, which costs what a lost level costs. The board waits meanwhile, and what still falls may
// win the level.
class FSLevelQuitPopup
    : public framework::Screen<FSUntilLevelIsWon<>, FindMatchGameLevelVariantMonoInSceneViewProvider<class FMLevelQuitPopup>,
                               class FVLevelQuitPopup> {
public:
    static constexpr const char* k_quitLevelButtonPressed = "QuitLevelButtonPressed";
    static constexpr const char* k_quitLevelPopupDismissed = "QuitLevelPopupDismissed";

    using Screen::Screen;

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }

    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    bool TryShowNextLossSummary();
};

class FMLevelQuitPopup : public FMMatchBase {
public:
    // Shows the player's lives, with the question that fits. A level that is only tried out costs no life.
    void ShowLives(bool areInfinite, bool isTrial);
    // Shows the player's losses in place of the lives.
    void ShowLossSummary(bool isShown);
    engine::Maybe<LevelLossSummaryMono> LevelLossSummary() const;
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::SceneObject> m_lifeContainer;
    engine::Ref<engine::SceneObject> m_infiniteLifeContainer;
    engine::Ref<engine::SceneObject> m_livesPanel;
    engine::Ref<engine::SceneObject> m_levelLossSummaryContainer;
    engine::Ref<foundation::LocalisedTextLabel> m_messageText;
    std::string m_finiteLivesMessageKey;
    std::string m_infiniteLivesMessageKey;
    std::string m_trialMessageKey;
    engine::Ref<LevelLossSummaryMono> m_levelLossSummaryMono;
};

class FVLevelQuitPopup : public FVMatchBase {
public:
    explicit FVLevelQuitPopup(FMLevelQuitPopup& mono);
    ~FVLevelQuitPopup() override;

    // Goes on to the next loss; false when the player has seen all that is at stake.
    bool TryShowNextLossSummary();

protected:
    PreferencesList SharedUIPrefs() const override { return {{framework::MatchHUDTypes::BackgroundFade, 1, true}}; }
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;

private:
    void ShowLives();

    FMLevelQuitPopup& m_derivedMono;
    LevelLossSummaryView m_levelLossSummaryView;
};

}  // namespace match_scene
