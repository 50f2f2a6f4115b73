#pragma once

#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphic.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/stage.h"

namespace engine {

// Draws on a small screen, 100 by 100 pixels, and looks at the picture. The engine is shared: opening a screen takes time.
class PictureTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        s_engine = std::make_unique<Engine>(EngineOptions{.dataFolder = testing::TempDir() + "picture_test",
                                                          .isOffscreen = true,
                                                          .isSilent = true,
                                                          .width = 100,
                                                          .height = 100,
                                                          .seed = 1});
    }
    static void TearDownTestSuite() { s_engine.reset(); }
    void TearDown() override {
        while (!stage.Roots().empty()) stage.Roots().front()->DestroyNow();
        engine.RunFrame(0);
    }

    // A canvas over the whole picture, on which a unit is a pixel.
    SceneObject& MakeCanvas() {
        SceneObject& object = stage.Create("Canvas");
        object.Add<Canvas>().SetReferenceSize({100, 100});
        return object;
    }
    // A widget; its area is measured from the lower left corner of its parent.
    SceneObject& MakeWidget(SceneObject& parent, const Rect& area) {
        SceneObject& object = stage.Create("Widget", &parent);
        RectPlacement placement;
        placement.anchorMin = placement.anchorMax = {0, 0};
        placement.SetOffsets(area.min, area.max);
        object.SetPlacement(placement);
        return object;
    }
    template <class T>
    T& AddWidget(SceneObject& parent, const Rect& area, const Colour& colour = {}) {
        T& widget = MakeWidget(parent, area).template Add<T>();
        widget.SetColour(colour);
        return widget;
    }
    // Sees 10 by 10 units of the world round its origin.
    Camera& MakeCamera() {
        Camera& camera = stage.Create("Camera").Add<Camera>();
        camera.SetOrthographic(true);
        camera.Object().SetLocalPosition({0, 0, -10});
        return camera;
    }
    std::shared_ptr<Sprite> MakeSprite(const std::string& svg) { return std::make_shared<Sprite>(engine.GetDrawing(), svg, true); }

    void Draw() {
        engine.GetDrawing().DrawFrame();
        picture = engine.GetScreen().Read();
    }
    // The colour of a pixel, counted from the lower left corner: "r" for red and so on, "." for black, "?" for a mixture.
    char At(int x, int y) const {
        const std::uint32_t pixel = picture.data.at(static_cast<std::size_t>((picture.height - 1 - y) * picture.width + x)) & 0xFFFFFF;
        const std::pair<std::uint32_t, char> names[] = {{0, '.'},        {0xFF, 'r'},   {0xFF00, 'g'},   {0xFF0000, 'b'},
                                                        {0xFFFFFF, 'w'}, {0xFFFF, 'y'}, {0xFFFF00, 'c'}, {0xFF00FF, 'm'}};
        for (const auto& [colour, name] : names) {
            if (pixel == colour) return name;
        }
        return '?';
    }
    // The colours of ten pixels in a row or a column: 5, 15, 25 …
    std::string Row(int y) const {
        std::string row;
        for (int x = 5; x < 100; x += 10) row += At(x, y);
        return row;
    }
    std::string Column(int x) const {
        std::string column;
        for (int y = 5; y < 100; y += 10) column += At(x, y);
        return column;
    }

    static constexpr Colour k_red{1, 0, 0, 1}, k_green{0, 1, 0, 1}, k_blue{0, 0, 1, 1};

    static inline std::unique_ptr<Engine> s_engine;
    Engine& engine = *s_engine;
    Stage& stage = engine.GetStage();
    Pixels picture;
};

}  // namespace engine
