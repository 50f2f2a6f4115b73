// The testers' menu over the running game, by taps alone.
#include "board_journey.h"
#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "kit/debug/touch_tracker.h"
#include "rules/config/game_configuration_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/time_service.h"

namespace debug {
namespace {

class TapsTheMenu : public BoardJourney {
protected:
    TapsTheMenu() { server.SetSwitch("debug-menu", true); }

    // Where a text begins on the screen, in pixels; none while it isn't there.
    std::optional<glm::vec2> PlaceOfText(std::string_view text) {
        for (const engine::Label* label : Stage().FindAll<engine::Label>()) {
            if (!label->Object().IsActiveInHierarchy() || label->Text().find(text) == std::string::npos) continue;
            const engine::Rect area = AreaOf(label->Object());
            const glm::vec2 begin(area.min.x + 20, area.max.y - 20);
            if (begin == glm::clamp(begin, glm::vec2(0), glm::vec2(Game().Engine().GetScreen().Size()))) return begin;
        }
        return std::nullopt;
    }
};

TEST_F(TapsTheMenu, ATesterShiftsTheGamesClockAlsoForTheNextRun) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Time Service"));
    const auto ahead = [&] { return (Service<settings::TimeService>().UtcNow() - clock.now).TotalSeconds(); };
    ASSERT_TRUE(Press("Day/Add"));
    ASSERT_TRUE(Press("Hour/Subtract"));
    EXPECT_TRUE(Sees("23H "));
    EXPECT_NEAR(ahead(), 23 * 3600, 2);
    ASSERT_TRUE(Press("ClearOffset"));
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Press("x2/Add"));
    EXPECT_TRUE(Sees("Multiplier Factor: 4") && Sees("No Offset"));
    const double before = ahead();
    Wait(5);
    EXPECT_NEAR(ahead() - before, 20, 3);

    ASSERT_TRUE(Press("ClearMultiplier"));
    ASSERT_TRUE(Press("Day/Add"));
    ASSERT_TRUE(Choose("SaveMode/Value", "Datastore"));
    Game().Engine().GetInput().Send({.kind = engine::InputKind::Close});
    Game().RunFrame();
    Start();
    ASSERT_TRUE(FinishTurn());
    EXPECT_NEAR(ahead(), 24 * 3600, 5);
}

TEST_F(TapsTheMenu, ATesterTakesTheGameOfflineAlsoForTheNextRun) {
    const auto isConnected = [this] { return Service<settings::ConnectivityService>().ConnectionStatus(); };
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Connectivity Service"));
    EXPECT_TRUE(Sees("Connection Status: true") && Sees("mS (0 retries)"));
    for (const char* typed : {"250", "soon", "-1"}) {
        ASSERT_TRUE(Enter("NewShelfLife/Value", typed));
        ASSERT_TRUE(Press("SetShelfLife"));
        EXPECT_TRUE(Sees("Error Shelflife Time: 250mS"));
    }
    ASSERT_TRUE(Choose("Override", "Connection Override - OverrideToUnconnected"));
    EXPECT_FALSE(isConnected());
    ASSERT_TRUE(Choose("Override", "Connection Override - NoOverride"));
    EXPECT_TRUE(isConnected());
    ASSERT_TRUE(Press("NextRun"));
    ASSERT_TRUE(Choose("Override", "Connection Override - OverrideToUnconnected"));
    Start();
    ASSERT_TRUE(Until([] { return foundation::ServiceManager::Get<settings::ConnectivityService>().Get() != nullptr; }));
    EXPECT_FALSE(isConnected());
}

TEST_F(TapsTheMenu, ATesterPutsThePlayerIntoAGroup) {
    server.Content().Put("settings/Experiments.json", R"({"type": "kq.experiment-settings-model.v1", "payload": {"Priority": 1,
        "Experiments": [{"Profile": {"Name": "Tiles", "Groups": [{"Name": "Old"}, {"Name": "New", "Weight": 0, "GameModifications": [
            {"Type": "ExperimentGameConfigurationModification", "Data": {"ConfigurationOverride": {
                "Name": "New", "m_strings": {"GoTileBehaviourVariation": "NewVariation"}}}}]}]}},
            {"Profile": {"Name": "Start", "Groups": [{"Name": "Levels", "GameModifications": [
            {"Type": "ExperimentGameConfigurationModification", "Data": {"ConfigurationOverride": {
                "Name": "Levels", "m_ints": {"StartingMatchGameDiversions": 3}}}}]}]}}]}})");
    setup.hasTutorial = true;
    Start();
    ASSERT_TRUE(Until([this] { return !ShownStep().empty(); }));
    const std::string step = ShownStep();
    ASSERT_TRUE(OpenPage("Experiments"));
    EXPECT_TRUE(Sees("Active Experiments"));
    EXPECT_EQ(ShownStep(), step) << "a look leaves the tutorial alone";
    const auto variation = [&] {
        return Service<config::GameConfigurationService>().TryGetValue(config::GameConfigurationStringEnum::GoTileBehaviourVariation);
    };
    EXPECT_FALSE(variation());
    const auto group = PlaceOfText("Tiles | New");
    ASSERT_TRUE(group);
    TapAt(*group);
    EXPECT_EQ(variation(), "NewVariation");
    EXPECT_EQ(Account().Strings().TryGetValue("EXPE_Tiles"), "New");
}

TEST_F(TapsTheMenu, ATesterReadsAndCopiesAnyModel) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Remote settings"));
    std::string before;
    for (const char* model : {"AdServiceSettingsDataModel", "RateAppServiceSettingsModel"}) {
        ASSERT_TRUE(Press(model));
        Wait(0.1f);
        EXPECT_TRUE(PlaceOfText(R"("DataSource": "Embedded")")) << model;
        ASSERT_TRUE(Press("Copy"));
        EXPECT_TRUE(Sees("It is copied."));
        const std::string copied = Game().Engine().GetInput().Clipboard();
        EXPECT_NE(copied.find(R"("DataSource": "Embedded")"), std::string::npos) << copied;
        EXPECT_EQ(copied.find("Priority"), std::string::npos) << "what is 0 is left out";
        EXPECT_NE(std::exchange(before, copied), copied);
    }
}

TEST_F(TapsTheMenu, WhatNeedsAnIdleBoardSaysSo) {
    StartOnBoard();
    ASSERT_TRUE(Tap("ProfileButtonPressed"));
    ASSERT_TRUE(Until([this] { return Screen() != k_idle; }));
    ASSERT_TRUE(OpenPage("Board screens"));
    ASSERT_TRUE(Press("DangerLaunchTaxPopup"));
    EXPECT_TRUE(Sees("the board has to wait for a roll"));
}

TEST_F(TapsTheMenu, TouchesAreShownOverAHiddenInterface) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("QA tools"));
    for (const char* toggle : {"Touches", "Hide"}) ASSERT_TRUE(Press(toggle));
    ASSERT_TRUE(LeaveMenu());
    EXPECT_FALSE(CanTap("Roll"));
    const auto mark = Stage().Find<TouchTracker>();
    ASSERT_TRUE(mark);
    EXPECT_TRUE(mark->Object().FindInParents<engine::Canvas>()->IsEnabled());
}

TEST_F(TapsTheMenu, TheTestPageSpeaksToTheGame) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Web view"));
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(Press("OpenLocalFile"));
        ASSERT_TRUE(Tap("Say hello to the game"));
        EXPECT_TRUE(Until([this] { return Sees("Hello from the page"); }, 60));
        ASSERT_TRUE(Enter("Data/Value", ""));
    }

    ASSERT_TRUE(Enter("Address/Value", "file:///nowhere"));
    ASSERT_TRUE(Press("OpenUrl"));
    EXPECT_TRUE(Until([this] { return Sees("There is no such file"); }, 60));
}

}  // namespace
}  // namespace debug
