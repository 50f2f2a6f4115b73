#pragma once

#include <glm/vec3.hpp>

namespace engine {
class Camera;
class Canvas;
class Renderer;
}  // namespace engine

namespace foundation {

class CameraUtils {
public:
    static float HalfHorizontalFOVRadians(const engine::Camera& camera);
    // Where the camera sees a point, in shares of the view from its lower left corner; z is the distance along the view.
    static glm::vec3 ViewportPoint(const engine::Camera& camera, const glm::vec3& worldPoint);
    // Whether the point lies within the view; one on the edge doesn't.
    static bool CameraCanSeePoint(const engine::Camera& camera, const glm::vec3& worldPoint);
    static bool CanSeeRenderer(const engine::Camera& camera, const engine::Renderer& renderer);
};

class CanvasUtils {
public:
    // Where on the canvas the camera sees a point of the world, as a point of the world.
    static glm::vec3 ConvertWorldPositionToCanvas(const engine::Camera& camera, const engine::Canvas& canvas, const glm::vec3& worldPoint);
};

}  // namespace foundation
