/*
 * Tests the service that draws a shape over each collider on the stage. The test feeds it time by
 * hand through HandleUpdate and reads the result as the world bounds of all mesh renderers, which
 * works because the templates here bring none of their own. It goes through the whole cycle:
 * switched off, on, off and on again.
 */
#include "kit/debug/runtime_collider_renderer.h"

#include <gtest/gtest.h>

#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "test_engine.h"

namespace debug {
namespace {

class ColliderOverlay : public testing::Test {
protected:
    engine::SceneObject& Make(const std::string& name) {
        return engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(name));
    }
    // Returns the bounds in the order in which the stage finds the renderers, and the test
    // compares them by index.
    std::vector<engine::Bounds> Shapes() const {
        std::vector<engine::Bounds> shapes;
        for (engine::MeshRenderer* shape : engine->GetStage().FindAll<engine::MeshRenderer>()) shapes.push_back(shape->WorldBounds());
        return shapes;
    }
    static std::string Thing(const std::string& components) {
        return R"({"Type": "Template", "Data": {"Components": [)" + components + "]}}";
    }

    // Mutable, so that the const Shapes can reach the stage. It stands before the service, which
    // is constructed from it and must be destroyed first.
    mutable TestEngine engine{{
        {"Camera.json", Thing(R"({"Type": "Camera"})")},
        {"Things.json", Thing(R"({"Type": "BoxCollider", "Data": {"Centre": [5, 0, 0], "Size": [1, 2, 3]}},
            {"Type": "SphereCollider", "Data": {"Radius": 2}},
            {"Type": "CapsuleCollider", "Data": {"Radius": 0.5, "Height": 3, "Direction": "X"}})")},
    }};
    RuntimeColliderRendererService service{*engine};
};

TEST_F(ColliderOverlay, CoversEachColliderWithinASecondUntilItIsSwitchedOff) {
    Make("Camera");
    service.HandleUpdate(0.1f);
    service.SetEnabled(true);
    service.HandleUpdate(0.1f);
    engine::SceneObject& things = Make("Things");
    things.SetPosition({0, 10, 0});
    // Half a second after the things appeared, no shape is there yet. The next half completes the
    // second within which they must be covered.
    service.HandleUpdate(0.5f);
    EXPECT_TRUE(Shapes().empty());
    service.HandleUpdate(0.5f);
    service.HandleUpdate(1);
    const auto shapes = Shapes();
    ASSERT_EQ(shapes.size(), 3u) << "one for each, however often it looks";
    // The boxes include the move by 10 along y. For the box collider, the centre (5, 10, 0) and
    // half sizes (0.5, 1, 1.5) give 4.5 to 5.5, 9 to 11 and -1.5 to 1.5. The capsule's height of 3
    // includes its round ends, so it reaches 1.5 to each side along x.
    const engine::Bounds expected[] = {
        {{4.5f, 9, -1.5f}, {5.5f, 11, 1.5f}}, {{-2, 8, -2}, {2, 12, 2}}, {{-1.5f, 9.5f, -0.5f}, {1.5f, 10.5f, 0.5f}}};
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_LT(glm::distance(shapes[i].min, expected[i].min), 1e-4f) << i;
        EXPECT_LT(glm::distance(shapes[i].max, expected[i].max), 1e-4f) << i;
    }

    service.SetEnabled(false);
    // The shapes are gone from the stage only once the frame has ended.
    engine->GetStage().EndFrame();
    EXPECT_TRUE(Shapes().empty());
    service.SetEnabled(true);
    service.HandleUpdate(1);
    EXPECT_EQ(Shapes().size(), 3u);
}

}  // namespace
}  // namespace debug
