/*
 * Checks the debug drawing of the board from both sides of the drawer's interface. One test feeds
 * shapes to the real drawer, in an engine with tiny assets given as text, and looks at the scene
 * objects that the late update makes of them. The other hands a counting drawer to the grid of a
 * headless match and looks at which shapes the grid asks for. The filter's MoveOptions property
 * links the two: a key sets it on the real drawer, and the grid draws possible moves when it is
 * set.
 */
#include <gtest/gtest.h>
#include <map>

#include "engine/assets/assets.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/headless_match.h"
#include "match3/match_game.h"
#include "match3/small_level.h"
#include "match3/views/bridge/mono_debug_drawer.h"
#include "test_engine.h"

namespace match3 {
namespace {

int CountActive(const engine::SceneObject& parent) {
    return static_cast<int>(
        std::count_if(parent.Children().begin(), parent.Children().end(), [](const auto* child) { return child->IsActive(); }));
}

TEST(Match3DebugDraw, ShowsExactlyTheMarkersOfTheFrame) {
    TestEngine engine({{"Box.svg", R"(<svg width="8" height="8"/>)"},
                       {"Marker.json", R"({"Type": "Template", "Data": {"Components": [{"Type": "SpriteRenderer"}]}})"},
                       {"Drawer.json", R"({"Type": "Template", "Data": {"Components": [
            {"Type": "MonoDebugDrawer", "Data": {"ShapeSpriteTemplate": "Marker", "ShapeSprites": ["Box"]}}]}})"}});
    engine::SceneObject& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Drawer"));
    MonoDebugDrawer& drawer = *object.Find<MonoDebugDrawer>();
    // The marker lies in the middle of its cell, so (1, 1) becomes (1.5, 1.5), and the last
    // argument scales the size, 1 to 0.5.
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {1, 1, 0}, {1, 1}, 0, {}, 0.5f);
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {2, 1, 0}, {1, 1}, 0, {}, 1);
    drawer.OnLateUpdate();
    EXPECT_EQ(CountActive(object), 2);
    EXPECT_EQ(object.Children()[0]->LocalPosition(), glm::vec3(1.5f, 1.5f, 0));
    EXPECT_EQ(object.Children()[0]->LocalScale(), glm::vec3(0.5f, 0.5f, 1));
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {2, 1, 0}, {1, 1}, 0, {}, 1);
    drawer.OnLateUpdate();
    EXPECT_EQ(CountActive(object), 1);
    // The marker that isn't needed is switched off and kept for later frames, so there are still
    // two children.
    EXPECT_EQ(object.Children().Count(), 2);

    const auto asksForMoves = [&] { return drawer.Filter()->BoolProperties().At("MoveOptions"); };
    EXPECT_FALSE(asksForMoves());
    engine->GetInput().Send({.kind = engine::InputKind::KeyDown, .number = 'm'});
    // The key takes effect when a frame is run, not when it is sent.
    engine->RunFrame(0.1f);
    EXPECT_TRUE(asksForMoves());
}

// The board is a single row: a target bomb, which can be pressed or swapped to the right, and a red piece.
TEST(Match3DebugDraw, ABoardShowsItsPiecesAndOnRequestThePossibleMoves) {
    struct Drawer : IDebugDrawer {
        bool Enabled() const override { return true; }
        void SetEnabled(bool) override {}
        DebugDrawFilter* Filter() override { return &filter; }
        void DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2, float, engine::Colour colour, float) override {
            // The board has one row, so x = 0 alone picks out the bomb's cell.
            if (position.x == 0 && colour.a == 1) ++marks[shape];
        }
        std::map<DebugDrawShapeEnum, int> marks;  // the shapes drawn in the first cell, without pale ones
        DebugDrawFilter filter;
    };
    using enum DebugDrawShapeEnum;
    const test::GameContent content;
    const LevelData level = test::MakeLevel({.board = {"+R"}, .objective = "Red"});
    HeadlessMatch match(*content, level, {.autoplay = false});
    for (int frame = 0; frame < 60; ++frame) match.RunFrame();
    // Every call uses a new drawer, so the counts start from zero and the two drawings can be
    // compared.
    const auto draw = [&](bool isAskedForMoves) {
        Drawer drawer;
        drawer.filter.SetBoolProperty("MoveOptions", isAskedForMoves);
        match.Session().Grid().DebugDraw(drawer);
        return drawer.marks;
    };
    auto marks = draw(false);
    EXPECT_EQ(marks[SpecialTargetBomb], 1);
    EXPECT_EQ(marks[Delta], 0);
    // Boxes are drawn for other reasons too, so the press is recognised by one box more than
    // before.
    const int boxes = marks[Box];
    marks = draw(true);
    EXPECT_EQ(marks[Delta], 1) << "it can be swapped to the right";
    EXPECT_EQ(marks[Box], boxes + 1) << "and pressed";
}

}  // namespace
}  // namespace match3
