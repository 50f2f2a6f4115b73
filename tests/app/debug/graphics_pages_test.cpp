/*
 * Uses the debug pages for graphics, quality and lighting in a running level, and compares what
 * they show or do with the engine's own settings. Open is the way in for each test: it turns the
 * menu on at the server before the game starts, and opens the page once the level is there.
 */
#include "services/presentation/debug/graphics_pages.h"

#include <gmock/gmock.h>

#include "engine/app/preferences.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/scene_settings.h"
#include "engine/ui/toggle.h"
#include "journey.h"
#include "kit/content/variants/game_client_quality_utils.h"

namespace presentation {
namespace {

class GraphicsPages : public Journey {
protected:
    void Open(const std::string& page) {
        server.SetSwitch("debug-menu", true);
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
        ASSERT_TRUE(OpenPage(page));
    }
};

TEST_F(GraphicsPages, ShadowsGoThroughTheirLevelsAndStayInTheirRange) {
    ASSERT_NO_FATAL_FAILURE(Open("Graphics"));
    engine::Quality& quality = Game().Engine().Quality();
    const auto resolution = quality.shadowResolution;
    for (int press = 0; press < 4; ++press) {
        ASSERT_TRUE(Tap("ChangeResolution"));
        // Four resolutions in a circle: presses 0 to 2 must each give another one than at first,
        // and press 3 must lead back to it.
        EXPECT_EQ(quality.shadowResolution == resolution, press == 3);
    }
    // Numbers outside the range are moved to its nearest end, so 9 becomes 4 and -1 becomes 0.
    for (const auto& [typed, kept] : {std::pair("9", 4), {"-1", 0}}) {
        ASSERT_TRUE(Enter("Cascades/Value", typed));
        EXPECT_EQ(quality.shadowCascades, kept) << typed;
    }
}

TEST_F(GraphicsPages, AChosenQualityIsKeptUntilItIsReset) {
    ASSERT_NO_FATAL_FAILURE(Open("Quality"));
    const auto chosen = [this] { return content::GameClientQualityUtils::TryGetQualityOverride(Game().Engine().GetPreferences()); };
    ASSERT_TRUE(Tap("Low"));
    EXPECT_EQ(chosen(), content::ContentQuality::Low);
    ASSERT_TRUE(Tap("Reset"));
    EXPECT_FALSE(chosen());
    EXPECT_TRUE(Sees("Current Res - 540 x 960"));
}

TEST_F(GraphicsPages, ASceneWithASunHasASwitchForIt) {
    ASSERT_NO_FATAL_FAILURE(Open("Lighting"));
    EXPECT_FALSE(CanTap("Switch")) << "a level has only the light that comes from everywhere";
    Game().Engine().GetStage().Create("Sun").Add<engine::Sun>();
    // Leaves the page and comes back, so that it notices the new sun.
    for (const char* page : {"Quality", "Lighting"}) ASSERT_TRUE(OpenPage(page));
    const engine::SceneLight& light = Game().Engine().GetDrawing().Light();
    ASSERT_TRUE(Tap("Switch"));
    EXPECT_FALSE(light.isOn);
    ASSERT_TRUE(Tap("Switch"));
    EXPECT_TRUE(light.isOn);
}

}  // namespace
}  // namespace presentation
