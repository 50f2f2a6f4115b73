#pragma once

#include <glm/vec2.hpp>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace tutorial {

class FTUETapToContinueMono;
class FTUETextBoxMono;
class GameHighlightingSystem;
class ObjectIdentifier;
class UIScreenMask;

// Where the tutorial draws in one scene.
class HighlightingCanvasMono : public engine::Component {
public:
    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<UIScreenMask> ScreenMask;
    engine::Ref<ObjectIdentifier> PointerPosition;  // a place as large as the hand, for gestures that have no target
    engine::List<engine::Ref<FTUETextBoxMono>> TextBoxes;
    engine::Ref<FTUETextBoxMono> DefaultTextBox;
    engine::Ref<FTUETapToContinueMono> TapToContinue;
    float DefaultScreenMaskAlpha = 0.5f;

    // The camera that measures the targets: the scene's main one, unless the template names another.
    engine::Camera& Camera() const;
    // Turns a pixel of the screen into units of the canvas, from its lower left corner.
    glm::vec2 FromScreen(glm::vec2 pixel) const;

    // The text box of that style, or else the default one.
    FTUETextBoxMono& GetTextBoxWithStyle(std::string_view styleKey) const;
    void ResetTextBoxes() const;

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<GameHighlightingSystem> m_system;
};

}  // namespace tutorial
