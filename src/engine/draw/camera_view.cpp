#include "engine/draw/camera_view.h"

#include "engine/scene/scene_object.h"

namespace engine {

CameraView::CameraView(const Camera& camera) : m_heightInPixels(camera.ViewportInPixels().Size().y) {
    const glm::mat4 rows = glm::transpose(camera.Projection() * camera.View());
    m_sides = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
    m_eye = camera.IsOrthographic() ? glm::vec4(-camera.Object().Forward(), 0) : glm::vec4(camera.Object().Position(), 1);
    m_pixelWidth = rows[3] * (2 / (camera.Projection()[1][1] * m_heightInPixels));
}

// The highest value that the plane's equation takes anywhere in the box.
static float FarthestBefore(const glm::vec4& plane, const Bounds& bounds) {
    const glm::vec3 most = glm::max(glm::vec3(plane) * bounds.min, glm::vec3(plane) * bounds.max);
    return most.x + most.y + most.z + plane.w;
}

bool CameraView::Contains(const Bounds& bounds) const {
    return std::ranges::all_of(m_sides, [&](const glm::vec4& side) { return FarthestBefore(side, bounds) >= 0; });
}

bool CameraView::ContainsWhole(const Bounds& bounds) const {
    return std::ranges::all_of(m_sides, [&](const glm::vec4& side) { return FarthestBefore(-side, bounds) <= 0; });
}

float CameraView::LeastPixelWidth(const Bounds& bounds) const { return -FarthestBefore(-m_pixelWidth, bounds); }

}  // namespace engine
