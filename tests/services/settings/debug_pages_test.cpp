/*
 * Opens single debug pages in the running game, works their widgets and checks both the text on
 * the screen and the service behind it. Open starts the game, waits for a level, shows a popup and
 * puts the page into its panel. Row and Click look up widgets by their path on that page, so Open
 * has to come first.
 */
#include "engine/assets/assets.h"
#include "engine/draw/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "journey.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/time_service.h"

namespace settings::debug_pages_test {

class TestersPages : public Journey {
protected:
    void Open(const std::string& name) {
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
        engine::Stage& stage = Game().Engine().GetStage();
        const auto menu = Game().Engine().GetAssets().Load<engine::Template>("Kit/Popup");
        engine::SceneObject& popup = stage.Create(*menu);
        popup.Add<engine::Canvas>().SetSortOrder(100);
        popup.SetActive(true);
        popup.Find<presentation::AnimationFSMMono>()->GoToState("Show");
        page = stage.Create(*Game().Engine().GetAssets().Load<engine::Template>("Debug/Pages/" + name), popup.FindChild("Panel").Get());
        Wait(0.2);
    }
    template <class Widget>
    Widget& Row(const std::string& path) {
        return *page->FindChild("View/Rows/" + path)->Find<Widget>();
    }
    void Click(const std::string& path) {
        Row<engine::Button>(path).Click();
        Game().RunFrame();
    }

    engine::Ref<engine::SceneObject> page;
};

TEST_F(TestersPages, TheTimePageShiftsTheGamesClockAndSpeedsItUp) {
    Open("Time");
    const auto ahead = [&] { return (Service<TimeService>().UtcNow() - clock.now).TotalSeconds(); };
    Click("OffsetSteps/Day/Add");
    Click("OffsetSteps/Hour/Subtract");
    EXPECT_TRUE(Sees("23H "));
    // A day forward and an hour back are 24 - 1 = 23 hours, or 82,800 seconds.
    EXPECT_NEAR(ahead(), 23 * 3600, 2);
    SavePicture("TimePage");

    Click("ClearOffset");
    Click("FactorSteps/x2/Add");
    Click("FactorSteps/x2/Add");
    EXPECT_TRUE(Sees("Multiplier Factor: 4") && Sees("No Offset"));
    Wait(5);
    // Two clicks double the factor twice, and the lead is expected to be 4 times the 5 seconds
    // waited. The 23 hours had to be cleared first, or they would count as well.
    EXPECT_NEAR(ahead(), 20, 3);
    Row<engine::Dropdown>("SaveMode/Value").SetValue(1);
    EXPECT_EQ(Service<TimeService>().OffsetHandler().GetSaveMode(), "Datastore");
}

TEST_F(TestersPages, TheConnectivityPageTakesTheGameOfflineAlsoForTheNextRun) {
    Open("Connectivity");
    EXPECT_TRUE(Sees("Connection Status: true") && Sees("mS (0 retries)"));
    // Only "250" is a usable time; the word and the negative number must leave it in place.
    for (const char* typed : {"250", "soon", "-1"}) {
        Row<engine::TextField>("NewShelfLife/Value").SetText(typed);
        Click("SetShelfLife");
        EXPECT_TRUE(Sees("Error Shelflife Time: 250mS"));
    }
    // Set before the override is chosen, so that the choice also holds when the second Open starts
    // the game again.
    Row<engine::Toggle>("NextRun").SetOn(true);
    // The dropdown has to list the states in the order of the enum.
    Row<engine::Dropdown>("Override").SetValue(static_cast<int>(ConnectivityOverrideStates::OverrideToUnconnected));
    EXPECT_FALSE(Service<ConnectivityService>().ConnectionStatus());
    SavePicture("ConnectivityPage");

    Open("Connectivity");
    EXPECT_TRUE(Sees("Connection Status: false") && Sees("Connection Override - OverrideToUnconnected"));
}

}  // namespace settings::debug_pages_test
