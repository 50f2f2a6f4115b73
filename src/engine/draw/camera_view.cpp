#include "engine/draw/camera_view.h"

#include "engine/scene/scene_object.h"

namespace engine {

CameraView::CameraView(const Camera& camera) : m_heightInPixels(camera.ViewportInPixels().Size().y) {
    const glm::mat4 rows = glm::transpose(camera.Projection() * camera.View());
    m_sides = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
    m_eye = camera.IsOrthographic() ? glm::vec4(-camera.Object().Forward(), 0) : glm::vec4(camera.Object().Position(), 1);
    m_pixelWidth = rows[3] * (2 / (camera.Projection()[1][1] * m_heightInPixels));
}

bool CameraView::Contains(const Bounds& bounds) const {
    return std::all_of(m_sides.begin(), m_sides.end(), [&](const glm::vec4& side) {
        const glm::vec3 inmost = glm::mix(bounds.min, bounds.max, glm::greaterThan(glm::vec3(side), glm::vec3(0)));
        return glm::dot(side, glm::vec4(inmost, 1)) >= 0;
    });
}

}  // namespace engine
