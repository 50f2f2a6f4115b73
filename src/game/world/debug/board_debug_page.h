#pragma once

#include <memory>

#include "engine/base/task.h"
#include "game/world/debug/auto_bot_debug_page.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Slider;
}

namespace world {

// Lets a tester play the board: with dice that show what they are told, with a bot, or from a point where the board is almost
// complete.
class BoardDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;

    // Shows or hides the testers' dice, below the buttons of the idle board.
    void ToggleDebugDice();
    // Switches between rolls that look at the player's progress and those that don't.
    void ToggleBoardBiasingService();
    // Switches the bot on or off. If it is playing the board test, that ends.
    void ToggleAutoBot();

    // Starts the board test: the bot plays a board from its start, and the boards after it, and its rolls aim at missing deeds.
    // Pressed again, the button ends the test.
    void OnBoardTestButtonPressed();
    // Gives the player all deeds but one.
    engine::Task<> SkipToNearEndOfLastBoard();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnAutoBotSliderChanged(float rolls) { m_autoBotDebugPage.OnAutoBotSliderChanged(rolls); }
    void CreateDebugDice();
    void UpdateBoardBiasingButton();

    void InitBoardTestPanel();
    bool IsBoardTestRunning();
    void StartBoardTest();
    void UpdateBoardTestButtonLabel();
    void SetBoardIndex(float boardIndex);

    AutoBotDebugPage m_autoBotDebugPage;
    engine::Ref<engine::Slider> m_autoBotSlider;
    engine::Ref<engine::SceneObject> m_unavailableMessageLabel;

    engine::Shared<engine::Template> m_debugDiceMonoTemplate;
    engine::Ref<engine::SceneObject> m_debugDiceMono;  // of the present scene
    BoardDebugButton m_debugDiceBtn, m_debugBoardGameBiasingBtn;

    engine::Ref<engine::SceneObject> m_boardTestPanel;
    engine::Ref<engine::Label> m_boardNameLabel, m_boardTestButtonLabel;
    engine::Ref<engine::Slider> m_boardSlider;
};

}  // namespace world
