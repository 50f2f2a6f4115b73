#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/views/bridge/mono_debug_drawer.h"
#include "test_engine.h"

namespace match3 {
namespace {

int CountActive(const engine::SceneObject& parent) {
    return static_cast<int>(
        std::count_if(parent.Children().begin(), parent.Children().end(), [](const auto* child) { return child->IsActive(); }));
}

TEST(Match3DebugDraw, ShowsExactlyTheMarkersOfTheFrame) {
    TestEngine engine({{"Marker.json", R"({"Type": "Template", "Data": {"Components": [{"Type": "SpriteRenderer"}]}})"},
                       {"Drawer.json", R"({"Type": "Template", "Data": {"Components": [
            {"Type": "MonoDebugDrawer", "Data": {"ShapeSpriteTemplate": "Marker", "ShapeSprites": [null]}}]}})"}});
    engine::SceneObject& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Drawer"));
    MonoDebugDrawer& drawer = *object.Find<MonoDebugDrawer>();
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {1, 1, 0}, {1, 1}, 0, {}, 0.5f);
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {2, 1, 0}, {1, 1}, 0, {}, 1);
    drawer.OnLateUpdate();
    EXPECT_EQ(CountActive(object), 2);
    EXPECT_EQ(object.Children()[0]->LocalPosition(), glm::vec3(1.5f, 1.5f, 0));
    EXPECT_EQ(object.Children()[0]->LocalScale(), glm::vec3(0.5f, 0.5f, 1));
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {2, 1, 0}, {1, 1}, 0, {}, 1);
    drawer.OnLateUpdate();
    EXPECT_EQ(CountActive(object), 1);
    EXPECT_EQ(object.Children().Count(), 2);

    const auto asksForMoves = [&] { return drawer.Filter()->BoolProperties().At("MoveOptions"); };
    EXPECT_FALSE(asksForMoves());
    engine->GetInput().Send({.kind = engine::InputKind::KeyDown, .number = 'm'});
    engine->RunFrame(0.1f);
    EXPECT_TRUE(asksForMoves());
}

}  // namespace
}  // namespace match3
