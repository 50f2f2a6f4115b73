#include "engine/draw/meshes/material.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/particles/trail_renderer.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/label.h"
#include "engine/picture_test.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/board_effects/material_modifier_mono.h"
#include "kit/presentation/canvas_effects/curved_rich_text.h"
#include "test_files.h"

namespace presentation {
namespace {

class CanvasEffectsTest : public engine::PictureTest {
protected:
    engine::SceneObject& Make(const char* name, const std::string& data, engine::SceneObject* parent = nullptr) {
        engine.GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{{std::string(name) + ".json", data}}));
        return stage.Create(*engine.GetAssets().Load<engine::Template>(name), parent);
    }
};

// The trail is as wide whichever way it goes, and it fades with its time.
TEST_F(CanvasEffectsTest, ATrailFollowsItsWidgetOverTheCanvas) {
    engine::SceneObject& canvas = MakeCanvas();
    engine::SceneObject& comet =
        Make("Comet", R"({"Type": "Template", "Data": {"Name": "Comet", "Rect": {"AnchorMin": [0, 0], "AnchorMax": [0, 0]},
        "Components": [{"Type": "TrailRenderer", "Data": {"Lifetime": 1, "MinDistance": 1, "WidthMultiplier": 8}}], "Children": [{"Name": "Tail", "Rect": {},
            "Components": [{"Type": "MeshGraphic"}, {"Type": "CanvasTrailRenderer", "Data": {"TrailRenderer": ":TrailRenderer", "RefreshFrequencyInFrames": 1}}]}]}})",
             &canvas);
    const auto fly = [&](glm::vec2 from, glm::vec2 to) {
        for (int i = 0; i <= 10; ++i) {
            comet.SetPosition(glm::vec3(glm::mix(from, to, static_cast<float>(i) / 10), 0));
            engine.RunFrame(0.01f);
        }
        Draw();
    };
    fly({20, 50}, {80, 50});
    EXPECT_EQ(Row(50), "..wwwwww..");
    EXPECT_EQ(Column(55), "....ww....");
    for (int i = 0; i < 12; ++i) engine.RunFrame(0.1f);
    fly({50, 20}, {50, 80});
    EXPECT_EQ(Column(50), "..wwwwww..");
    EXPECT_EQ(Row(55), "....ww....");
}

TEST_F(CanvasEffectsTest, LettersStandOnTheirCurve) {
    engine::SceneObject& title =
        Make("Title", R"({"Type": "Template", "Data": {"Name": "Title", "Rect": {"SizeDelta": [100, 40]}, "Components": [
        {"Type": "Label", "Data": {"Text": "o o o", "FontSize": 20}}, {"Type": "BezierCurve", "Data": {"PointA": [-50, 0, 0], "PointB": [-50, 40, 0], "PointC": [50, 40, 0], "PointD": [50, 0, 0]}},
        {"Type": "CurvedRichText", "Data": {"Text": ":Label", "Curve": ":BezierCurve", "FitInCurve": true}}]}})",
             &MakeCanvas());
    engine::Label& label = *title.Find<engine::Label>();
    const auto height = [&](std::size_t letter) { return label.Characters()[letter].corners[0].y; };
    ASSERT_EQ(label.Characters().Count(), 3);
    EXPECT_NEAR(height(0), height(2), 0.5f);
    EXPECT_GT(height(1), height(0) + 8);

    // Bending the same text again changes nothing, and a new text is bent as well.
    const float before = height(1);
    title.Find<CurvedRichText>()->UpdateCharsPositions();
    EXPECT_EQ(height(1), before);
    label.SetText("ooooo");
    EXPECT_GT(height(2), height(0) + 8);
    EXPECT_EQ(label.Characters().Count(), 5);
}

TEST_F(CanvasEffectsTest, ATokenLooksSpecialUntilItHasAppeared) {
    engine.GetAssets().AddSource(
        std::make_unique<TestFiles>(std::map<std::string, std::string>{{"Bright.json", R"({"Type": "Material"})"},
                                                                       {"Plain.json", R"({"Type": "Material"})"},
                                                                       {"Idle.json", R"({"Type": "Clip", "Data": {"Length": 1}})"}}));
    engine::SceneObject& token =
        Make("Token", R"({"Type": "Template", "Data": {"Name": "Token", "Components": [{"Type": "SpriteRenderer"}, {"Type": "ClipPlayer"},
        {"Type": "AnimationFSMMono", "Data": {"States": {"Spawn": "Idle", "Idle": "Idle", "Fall": "Idle"}}}, {"Type": "TokenMaterialModifierMono", "Data": {
            "SpawnStateAnimName": "Spawn", "Animator": ":AnimationFSMMono", "Renderers": [":SpriteRenderer"], "Materials": {"SpawnMaterial": "Bright", "DefaultMaterial": "Plain"}}}]}})");
    const auto material = [&] { return token.Find<engine::SpriteRenderer>()->SharedMaterial(); };
    auto& modifier = *token.Find<TokenMaterialModifierMono>();
    const auto plain = engine.GetAssets().Load<engine::Material>("Plain"), bright = engine.GetAssets().Load<engine::Material>("Bright");
    modifier.SwapToSpawnMaterial();
    modifier.ChangeMaterial("Unknown");
    token.Find<AnimationFSMMono>()->GoToState("Spawn");
    EXPECT_EQ(material(), bright);
    token.Find<AnimationFSMMono>()->GoToState("Idle");
    EXPECT_EQ(material(), plain);
}

}  // namespace
}  // namespace presentation
