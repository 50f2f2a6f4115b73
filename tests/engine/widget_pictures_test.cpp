#include "engine/draw/camera_image.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/soft_mask.h"
#include "engine/picture_test.h"

namespace engine {

class WidgetPicturesTest : public PictureTest {};

TEST_F(WidgetPicturesTest, ACameraImageShowsItsModelsBetweenTheWidgetsAndNowhereElse) {
    MakeCamera();
    SceneObject& canvas = MakeCanvas();
    AddWidget<Image>(canvas, {{50, 0}, {100, 100}}, k_green);
    auto& image = AddWidget<CameraImage>(canvas, {{50, 0}, {100, 100}});
    AddWidget<Image>(canvas, {{80, 0}, {90, 100}}, k_blue);

    Camera& own = MakeCamera();
    own.SetLayers(1 << 8);
    own.SetClear(CameraClear::Depth);
    image.SetCamera(own);
    EXPECT_FLOAT_EQ(0.5f, own.Aspect());
    auto& box = stage.Create("Box").Add<MeshRenderer>();
    box.Object().SetLayer(8);
    box.Object().SetLocalScale({3, 2, 1});
    box.SetMesh(Mesh::Cube());
    box.SetColour(k_red);
    engine.GetDrawing().Light() = {.direction = {0, 0, 1}, .colour = {1, 1, 1, 1}, .ambientIntensity = 0};

    Draw();
    EXPECT_EQ(".....grrbg", Row(50));
    EXPECT_EQ(".....gggbg", Row(90));
    image.SetEnabled(false);
    Draw();
    EXPECT_EQ(".....gggbg", Row(50));
    engine.GetDrawing().Light() = {};
}

TEST_F(WidgetPicturesTest, WhatIsGreyHasNoColour) {
    SceneObject& canvas = MakeCanvas();
    AddWidget<Image>(canvas, {{0, 0}, {50, 100}}, k_green).SetGrey(true);
    AddWidget<Image>(canvas, {{50, 0}, {100, 100}}, k_green);
    Draw();
    const std::uint32_t pixel = picture.data.at(20);
    EXPECT_NE(0u, pixel & 0xFF);
    EXPECT_EQ((pixel & 0xFF) * 0x010101, pixel & 0xFFFFFF);
    EXPECT_EQ("?????ggggg", Row(50));
}

TEST_F(WidgetPicturesTest, ASoftMaskOpensFromTheMiddleOfEachShape) {
    SceneObject& canvas = MakeCanvas();
    auto& image = AddWidget<SoftMaskedImage>(canvas, {{0, 0}, {100, 100}}, k_red);
    image.SetShapes(canvas);
    auto& shape = MakeWidget(canvas, {{0, 0}, {70, 100}}).Add<MaskingShape>();
    const std::pair<glm::vec2, const char*> cases[] = {{{0, 0}, ".........."}, {{0.35f, 0.48f}, ".?rrr?...."}, {{1, 1}, "rrrrrrr..."}};
    for (const auto& [range, row] : cases) {
        shape.SetSoftnessRange(range);
        Draw();
        EXPECT_EQ(row, Row(50));
    }
    image.SetMasking(false);
    Draw();
    EXPECT_EQ("rrrrrrrrrr", Row(50));
}

}  // namespace engine
