#pragma once

#include "match3/core/session/touch_grid_input.h"

namespace engine {
class Camera;
}

namespace match_scene {

// Fingers and mouse as points of the board that a camera sees.
class BoardPointers : public match3::IBoardPointers {
public:
    explicit BoardPointers(const engine::Camera& camera) : m_camera(camera) {}

    std::vector<Touch> Touches() const override;
    Mouse MouseState() const override;

private:
    match3::NumberVector2 ToBoard(glm::vec2 screenPoint) const;

    const engine::Camera& m_camera;
};

}  // namespace match_scene
