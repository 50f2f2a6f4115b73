/*
 * Holds the parts with which the tutorial draws in one scene, and registers itself with the
 * highlighting system for as long as it exists. Its helpers choose the camera, convert pixels and
 * find text boxes for the services.
 */
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/tutorial/highlighting/guides/ftue_text_box_mono.h"
#include "game/tutorial/highlighting/mask/ui_screen_mask.h"

namespace tutorial {

static const engine::Registered<HighlightingCanvasMono> s_highlightingCanvas;

// With no camera of its own, the canvas relies on the stage having a main one.
engine::Camera& HighlightingCanvasMono::Camera() const { return m_camera ? *m_camera : *engine::Camera::Main(Object().GetStage()); }

// With a scale factor of 2, the pixel (300, 200) becomes (150, 100).
glm::vec2 HighlightingCanvasMono::FromScreen(glm::vec2 pixel) const { return pixel / Canvas->ScaleFactor(); }

FTUETextBoxMono& HighlightingCanvasMono::GetTextBoxWithStyle(std::string_view styleKey) const {
    for (const auto& box : TextBoxes) {
        // The first box with the style wins, should several share it.
        if (box->StyleKey() == styleKey) return *box;
    }
    return *DefaultTextBox;
}

void HighlightingCanvasMono::ResetTextBoxes() const {
    for (const auto& box : TextBoxes) box->Reset();
    // The default box is held apart from the list, so it needs its own reset.
    DefaultTextBox->Reset();
}

void HighlightingCanvasMono::Describe(engine::Fields& f) {
    f("Canvas", Canvas)("ScreenMask", ScreenMask)("Camera", m_camera)("PointerPosition", PointerPosition);
    f("TextBoxes", TextBoxes)("DefaultTextBox", DefaultTextBox)("TapToContinue", TapToContinue);
    f("DefaultScreenMaskAlpha", DefaultScreenMaskAlpha);
}

void HighlightingCanvasMono::OnCreated() {
    m_system = GameHighlightingSystem::Find().Get();
    // A scene without the system leaves m_system null, and OnDestroyed then has nothing to undo.
    if (m_system) m_system->RegisterCanvasMono(*this);
}

void HighlightingCanvasMono::OnDestroyed() {
    if (m_system) m_system->UnregisterCanvasMono(*this);
}

}  // namespace tutorial
