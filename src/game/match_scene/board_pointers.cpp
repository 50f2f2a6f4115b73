#include "game/match_scene/board_pointers.h"

#include "engine/app/engine.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"

namespace match_scene {

std::vector<BoardPointers::Touch> BoardPointers::Touches() const {
    std::vector<Touch> touches;
    for (const engine::Touch& touch : m_camera.GetEngine().GetInput().Touches()) {
        if (touch.phase == engine::TouchPhase::Cancelled) continue;
        touches.push_back({touch.finger, ToBoard(touch.position), touch.phase == engine::TouchPhase::Ended});
    }
    return touches;
}

BoardPointers::Mouse BoardPointers::MouseState() const {
    const engine::Input& input = m_camera.GetEngine().GetInput();
    return {ToBoard(input.MousePosition()), input.DidMouseGoDown(0), input.DidMouseGoUp(0), input.IsMouseHeld(0), input.IsMouseHeld(1)};
}

match3::NumberVector2 BoardPointers::ToBoard(glm::vec2 screenPoint) const { return m_camera.ScreenToWorld(screenPoint); }

}  // namespace match_scene
