#pragma once

#include "board_accounts.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/world/world_scene_mono.h"
#include "journey.h"
#include "rules/config/ftue_settings.h"

// A journey that begins on the board, with dice that show what the test wants.
//
//     using RailwayJourney = BoardJourney;
//     TEST_F(RailwayJourney, …) {
//         StartOnBoard([](account::GameAccount& account) { … });
//         ASSERT_TRUE(Roll(5));
//         ASSERT_TRUE(WaitFor("FSRailwayTile"));
class BoardJourney : public Journey {
protected:
    static constexpr const char* k_idle = "FSWaitForWorldSceneInput";
    static constexpr int k_dice = 20;

    // A player who has seen the introductions stands with the bird on a tile of the first board, has dice, and may roll.
    void StartOnBoard(const std::function<void(account::GameAccount&)>& change = {}, int tile = 0);

    world::WorldSceneServices& World() { return world::WorldSceneMono::Instance()->Services(); }
    int TokenTile();
    // Where a point of the world is seen, in pixels.
    glm::vec2 OnScreen(const glm::vec3& point);
    // Where a part of the HUD is, in pixels.
    static engine::Rect AreaOf(const engine::SceneObject& widget);

    // Taps "Roll", and has the dice show this total; 2 and 12 are doubles. `settled` can also settle what the tile then draws.
    // Returns when the dice are on their way.
    testing::AssertionResult Roll(int total, config::FTUESettings settled = {});
    // Goes on through whatever is shown, until the board waits for the next roll.
    testing::AssertionResult FinishTurn();
    testing::AssertionResult PlayTurn(int total);
    // Goes from one screen to the next, and fails if the board's medallions come in between.
    testing::AssertionResult TapThroughWithoutMedallions(const std::vector<std::string>& buttons, const std::function<bool()>& condition);

    // Changes a built-in settings model as the studio may do from afar: replaces the text `what` by `by` wherever it occurs.
    void ChangeSettings(const char* model, std::string_view what, std::string_view by);

    engine::Stage& Stage() { return Game().Engine().GetStage(); }
    tutorial::GameHighlightingSystem& Highlighting() { return Service<tutorial::GameHighlightingSystem>(); }
    // The tutorial's present step, as "Block.Step"; empty while no step is active.
    std::string ShownStep();
    struct Gesture {
        glm::vec2 from, to;
    };
    // The gesture that the tutorial's hand shows, read from the screen alone. None when any tap will do.
    std::optional<Gesture> WatchGesture();
    void DoAsShown(const std::string& step);
};
