/*
 * Works out what a camera sees and where a world point lies on a canvas. ViewportPoint turns
 * pixels into shares of the viewport; the visibility test compares these with 0 and 1, and the
 * canvas conversion spreads them over the canvas's rectangle.
 */
#include "kit/foundation/scene/camera_utils.h"

#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/renderer.h"
#include "engine/scene/scene_object.h"

namespace foundation {

float CameraUtils::HalfHorizontalFOVRadians(const engine::Camera& camera) {
    // The aspect scales the tangent, not the angle: 90 degrees at aspect 2 gives atan(1 * 2),
    // about 63.4 degrees in radians.
    return std::atan(std::tan(glm::radians(camera.FieldOfView()) / 2) * camera.Aspect());
}

glm::vec3 CameraUtils::ViewportPoint(const engine::Camera& camera, const glm::vec3& worldPoint) {
    const engine::Rect pixels = camera.ViewportInPixels();
    const glm::vec3 screen = camera.WorldToScreen(worldPoint);
    return glm::vec3((glm::vec2(screen) - pixels.min) / pixels.Size(), screen.z);
}

bool CameraUtils::CameraCanSeePoint(const engine::Camera& camera, const glm::vec3& worldPoint) {
    const glm::vec3 point = ViewportPoint(camera, worldPoint);
    // The depth test is needed because a point behind the camera can also project into the 0 to 1
    // range.
    return point.z > 0 && point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
}

bool CameraUtils::CanSeeRenderer(const engine::Camera& camera, const engine::Renderer& renderer) {
    return camera.IsVisible(renderer.WorldBounds());
}

glm::vec3 CanvasUtils::ConvertWorldPositionToCanvas(const engine::Camera& camera, const engine::Canvas& canvas,
                                                    const glm::vec3& worldPoint) {
    const engine::Rect rect = canvas.Object().LocalRect();
    // A share of 0.25 on a rectangle from -400 to 400 gives -200.
    const glm::vec2 point = rect.min + glm::vec2(CameraUtils::ViewportPoint(camera, worldPoint)) * rect.Size();
    return canvas.Object().ToWorld(glm::vec3(point, 0));
}

}  // namespace foundation
