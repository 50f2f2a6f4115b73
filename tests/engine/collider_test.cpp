#include "engine/input/collider.h"

#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/pointer_handlers.h"
#include "engine/ui/widget_events.h"
#include "test_engine.h"

namespace engine {
namespace {

// The board's token, moved up by one, and twice as large as its collider says.
SceneObject& Place(Engine& engine, const std::string& collider, const glm::vec3& position = {0, 1, 0}) {
    SceneObject& token = engine.GetStage().Create(*engine.GetAssets().Load<Template>(collider));
    token.SetPosition(position);
    token.SetLocalScale(glm::vec3(2));
    return token;
}

std::string TokenWith(const std::string& type, const std::string& data) {
    return R"({"Type": "Template", "Data": {"Name": "Token", "Components": [{"Type": ")" + type + R"(", "Data": )" + data + "}]}}";
}

const std::map<std::string, std::string> k_tokens{
    {"Box.json", TokenWith("BoxCollider", R"({"Size": [1, 2, 1]})")},
    // A mesh of nothing but a roof.
    {"House.obj", "v -1 0 -1\nv -1 0 1\nv 1 0 -1\nv 1 0 1\nv 0 2 0\nf 1 5 3\nf 3 5 4\nf 4 5 2\nf 2 5 1\n"},
    {"Mesh.json", TokenWith("MeshCollider", R"({}}, {"Type": "MeshRenderer", "Data": {"Mesh": "House"})")},
    {"Sphere.json", TokenWith("SphereCollider", R"({"Centre": [0, 1, 0], "Radius": 1})")},
    {"Capsule.json", TokenWith("CapsuleCollider", R"({"Radius": 0.5, "Height": 3, "Direction": "X"})")}};

TEST(Collider, RaysEnterItsShapeFromOutside) {
    struct Case {
        const char* token;
        Ray ray;
        float distance;  // 0 when the ray misses
    };
    const float slanted = std::sqrt(0.5f);
    const Case cases[] = {
        {"Box", {{0, 0, -5}, {0, 0, 1}}, 4},
        {"Box", {{0, 9, 0}, {0, -3, 0}}, 6},
        {"Box", {{1.1f, 0, -5}, {0, 0, 1}}, 0},
        {"Box", {{0, 0, 5}, {0, 0, 1}}, 0},
        {"Box", {{0, 1, 0}, {0, 0, 1}}, 0},
        {"Mesh", {{0, 3, -5}, {0, 0, 1}}, 4},
        {"Mesh", {{1.5f, 3, -5}, {0, 0, 1}}, 0},
        {"Sphere", {{0, 3, -5}, {0, 0, 1}}, 3},
        {"Sphere", {{0, 0.9f, -5}, {0, 0, 1}}, 0},
        {"Sphere", {{0, 3, 0}, {0, 1, 0}}, 0},
        {"Capsule", {{1.5f, 1, -5}, {0, 0, 1}}, 4},
        {"Capsule", {{9, 1, 0}, {-1, 0, 0}}, 6},
        {"Capsule", {{2.9f, 1.9f, -5}, {0, 0, 1}}, 0},
        {"Capsule", {{2, -4, -5}, {0, slanted, slanted}}, 6.0710678f},
        {"Capsule", {{-1, 1, 0}, {1, 0, 0}}, 0},
    };
    for (const Case& c : cases) {
        TestEngine engine(k_tokens);
        Place(*engine, c.token);
        const auto hit = engine->GetColliders().Cast(c.ray);
        EXPECT_NEAR(hit ? hit->distance : 0, c.distance, 1e-4) << c.token << " " << (&c - cases);
    }
}

// Hears the finger.
class Tapped : public Component, public IPressHandler {
public:
    void OnPointerClick(const PointerEvent&) override { ++taps; }
    int taps = 0;
};

TEST(Collider, TheNearestOneHearsTheFingerThatTouchesNoWidget) {
    TestEngine engine(k_tokens);
    SceneObject& eye = engine->GetStage().Create("Eye");
    eye.Add<Camera>();
    eye.SetPosition({0, 0, -10});
    const Tapped& behind = Place(*engine, "Box", {0, 0, 3}).Add<Tapped>();
    SceneObject& token = Place(*engine, "Sphere", {0, -2, 0});
    const Tapped& before = token.Add<Tapped>();
    const auto tap = [&] {
        const glm::vec2 middle = glm::vec2(engine->GetScreen().Size()) / 2.f;
        for (const InputKind kind : {InputKind::FingerDown, InputKind::FingerUp}) {
            engine->GetInput().Send({.kind = kind, .number = 0, .position = middle});
            engine->RunFrame(0.02f);
        }
        EXPECT_FALSE(engine->GetWidgetEvents().IsOverWidget(0));
        // Waits, because a tap that follows quickly would count as a second tap on the same target.
        for (int frames = 0; frames < 6; ++frames) engine->RunFrame(0.1f);
    };
    tap();
    token.SetActive(false);
    tap();
    tap();
    EXPECT_EQ(before.taps, 1);
    EXPECT_EQ(behind.taps, 2);
}

TEST(Collider, AFingerThatDragsTheViewTapsNothing) {
    TestEngine engine(k_tokens);
    SceneObject& eye = engine->GetStage().Create("Eye");
    eye.Add<Camera>();
    eye.SetPosition({0, 0, -3});
    const Tapped& token = Place(*engine, "Box", {0, 0, 0}).Add<Tapped>();
    for (const float inches : {0.1f, 0.2f}) {
        glm::vec2 finger = glm::vec2(engine->GetScreen().Size()) / 2.f;
        for (const InputKind kind : {InputKind::FingerDown, InputKind::FingerMove, InputKind::FingerUp}) {
            if (kind == InputKind::FingerMove) finger.x += inches * engine->GetScreen().DotsPerInch();
            engine->GetInput().Send({.kind = kind, .number = 1, .position = finger});
            engine->RunFrame(0.02f);
        }
        EXPECT_EQ(token.taps, 1);
    }
}

}  // namespace
}  // namespace engine
