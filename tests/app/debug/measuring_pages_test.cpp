/*
 * Tests the debug pages that measure or show something: frame rates, memory, and the QA tools for
 * touches, colliders and the interface. The constructor turns the menu on before a test starts the
 * game. Each test works the page by taps and then checks its text or the objects that it has put
 * on the stage.
 */
#include <gmock/gmock.h>

#include "board_journey.h"
#include "engine/app/screen.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "kit/debug/runtime_collider_renderer.h"
#include "kit/debug/touch_tracker.h"
#include "services/profiling/debug/memory_grapher_debug_page.h"

namespace profiling {
namespace {

class MeasuringPages : public BoardJourney {
protected:
    MeasuringPages() { server.SetSwitch("debug-menu", true); }
};

TEST_F(MeasuringPages, TellTheFrameRatesOfThisRunAndOfLevels) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    Wait(5);
    ASSERT_TRUE(OpenPage("Frame rates"));
    EXPECT_TRUE(Sees("Time Taken To Load ") && !Sees("Time Taken To Load 0\n"));
    EXPECT_TRUE(Sees("50th Percentile FPS: 0"));
    ASSERT_TRUE(Tap("Flush"));
    // The second half makes sure that no section of the page is left at 0 after the flush.
    EXPECT_TRUE(Sees("50th Percentile FPS: 60") && !Sees("50th Percentile FPS: 0"));
    Wait(0.3f);
    SavePicture("FrameRates");
    ASSERT_TRUE(Tap("Mail"));
    // In the address %20 is a space and %7B an opening brace, with which the report begins.
    EXPECT_THAT(Game().Engine().GetScreen().OpenedMail(), testing::StartsWith("mailto:?subject=Performance%20Report&body=%7B"));
}

TEST_F(MeasuringPages, DrawTheMemoryAsItWas) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    Wait(6);
    ASSERT_TRUE(OpenPage("Memory"));
    Wait(1);  // until the page has captured some values by its own clock
    // Thirty values are more than the ten bars can show, so the graph has to scroll.
    for (int i = 0; i < 30; ++i) ASSERT_TRUE(Tap("Capture"));
    ASSERT_TRUE(Tap("Open"));
    Wait(0.3f);
    SavePicture("Memory");

    GraphUI& graph = *Game().Engine().GetStage().Find<GraphUI>();
    const auto bars = graph.Object().FindAllInChildren<GraphBar>();
    EXPECT_EQ(bars.size(), 10u);
    const auto isTest = [](const GraphBar* bar) { return bar->Label().Text() == "Test"; };
    EXPECT_TRUE(isTest(bars[8]) || isTest(bars[9])) << "the latest values are shown first; the clock may have taken one since";
    engine::Slider& scrollBar = *graph.Object().FindInChildren<engine::Slider>();
    const float latest = scrollBar.Value();
    scrollBar.SetNormalisedValue(0);
    Game().RunFrame();
    // Read before scrolling back: with at least 30 values and 10 bars, the view of the latest ones
    // starts at 20 or later.
    EXPECT_GE(latest, 20);
    // The same bars are used again after scrolling and only get other labels, so the pointers from
    // before still serve.
    EXPECT_THAT(bars.front()->Label().Text(), testing::EndsWith("s")) << "the first one was taken by the clock";
}

TEST_F(MeasuringPages, HideTheInterfaceAndShowWhatIsTouched) {
    setup.hasShards = true;  // a tile then has a pouch, whose collider can be shown
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(50); }, 12);
    const auto shapes = [this] { return Game().Engine().GetStage().FindAll<debug::RuntimeColliderRenderer>().size(); };
    ASSERT_TRUE(OpenPage("QA tools"));
    for (const char* toggle : {"Touches", "Colliders", "Hide", "Log"}) ASSERT_TRUE(Tap(toggle));
    ASSERT_TRUE(LeaveMenu());
    Wait(1);
    EXPECT_FALSE(CanTap("Roll"));
    EXPECT_GT(shapes(), 0u);

    ASSERT_TRUE(OpenPage("QA tools"));
    ASSERT_TRUE(Tap("Hide"));
    // Off and on again: the markers have to work after a second start too.
    ASSERT_TRUE(Tap("Touches"));
    ASSERT_TRUE(Tap("Touches"));
    ASSERT_TRUE(LeaveMenu());
    EXPECT_TRUE(CanTap("Roll"));
    const auto marker = [this](int index) -> engine::Image& {
        return *Game().Engine().GetStage().FindAll<debug::TouchTracker>()[static_cast<std::size_t>(index)]->Object().Find<engine::Image>();
    };
    for (const int finger : {1, 2}) {
        // Finger 1 is at (100, 160) and finger 2 at (200, 160), so the second marker shows whether
        // each finger has its own.
        const glm::vec2 place(100 * finger, 160);
        Game().Engine().GetInput().Send({.kind = engine::InputKind::FingerDown, .number = finger, .position = place});
    }
    Game().RunFrame();
    EXPECT_EQ(marker(0).GetColour().a, 1);
    EXPECT_EQ(glm::vec2(marker(1).Object().Position()), glm::vec2(200, 160));
    EXPECT_THAT(log.infos, testing::Contains(testing::HasSubstr(" > LevelEntryButton > ")));
    SavePicture("Colliders");
    for (const int finger : {1, 2}) Game().Engine().GetInput().Send({.kind = engine::InputKind::FingerCancel, .number = finger});
    // A marker fades after the touch instead of vanishing at once, so its alpha is read later.
    Wait(0.6f);
    EXPECT_EQ(marker(1).GetColour().a, 0);

    ASSERT_TRUE(OpenPage("QA tools"));
    ASSERT_TRUE(Tap("Colliders"));
    Game().RunFrame();
    EXPECT_EQ(shapes(), 0u);
}

}  // namespace
}  // namespace profiling
