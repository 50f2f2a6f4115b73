/*
 * Loads the debug overlay from its real template, gives it a regulator with a known graph and
 * input, updates it once by hand and checks the bars, needle, axis and texts it sets.
 */
#include "match3/dynamics/spawning/regulator_debug_ui.h"

#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/dynamics/spawning/regulator.h"
#include "test_engine.h"

namespace match3 {
namespace {

TEST(DistributionRegulatorDebugUI, PlotsTheRegulatorsGraphAndItsInput) {
    TestEngine engine({{"Overlay.json", *engine::FolderSource("assets").Read("Debug/DistributionRegulatorDebugUI.json")}});
    engine::SceneObject& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Overlay"));
    MGRIConstant input("Moves", 0.5f);
    MGRGraphBase regulator("Curve", input, NumberGraph({{-1, -1}, {1, 1}}));
    regulator.Evaluate();
    DistributionRegulatorDebugUI& overlay = *object.Find<DistributionRegulatorDebugUI>();
    overlay.Init(regulator);
    overlay.OnUpdate();

    const auto bars = object.FindAllInChildren<UIGraphBar>();
    // The graph rises from -1 to 1, so bars 0, 10 and 20 stand for -1, 0 and 1 and get none, half
    // and the whole of 240.
    EXPECT_EQ(bars[0]->Object().Placement().sizeDelta.y, 0);
    EXPECT_EQ(bars[10]->Object().Placement().sizeDelta.y, 120);
    EXPECT_EQ(bars[20]->Object().Placement().sizeDelta.y, 240);
    // The input 0.5 lies at (0.5 + 1) / 2 = 0.75 of the range.
    EXPECT_EQ(object.FindChild("Graph/Needle")->Placement().anchorMin, glm::vec2(0.75f, 0));
    EXPECT_EQ(object.FindChild("Graph/OriginX")->Placement().anchorMax, glm::vec2(0.5f, 1));
    EXPECT_EQ(object.FindChild("Graph/MinX")->Find<engine::Label>()->Text(), "-1");
    EXPECT_EQ(object.FindChild("Text")->Find<engine::Label>()->Text(), regulator.ToText());
}

}  // namespace
}  // namespace match3
