#include "engine/draw/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera_view.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphic.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"

namespace engine {

static const Registered<Camera> s_camera;

std::optional<glm::vec3> Ray::HitPlane(const glm::vec3& point, const glm::vec3& normal) const {
    const float slope = glm::dot(direction, normal);
    if (std::abs(slope) < 1e-6f) return {};
    const float distance = glm::dot(point - origin, normal) / slope;
    return distance < 0 ? std::nullopt : std::optional(origin + direction * distance);
}

Bounds Bounds::Moved(const glm::mat4& matrix) const {
    Bounds moved{glm::vec3(1e30f), glm::vec3(-1e30f)};
    for (int corner = 0; corner < 8; ++corner) {
        moved.Add(glm::vec3(matrix * glm::vec4(corner & 1 ? max.x : min.x, corner & 2 ? max.y : min.y, corner & 4 ? max.z : min.z, 1)));
    }
    return moved;
}

Maybe<Camera> Camera::Main(const Stage& stage) {
    const auto& cameras = stage.GetEngine().GetDrawing().Cameras();
    const auto main = std::find_if(cameras.begin(), cameras.end(), [](const Camera* camera) { return camera->m_isMain; });
    if (main != cameras.end()) return *main;
    return cameras.empty() ? nullptr : cameras.front();
}

void Camera::SetTarget(Graphic& widget) {
    OnDisabled();
    m_target = widget;
    m_hasTarget = true;
    if (IsActiveAndEnabled()) OnEnabled();
}

Rect Camera::ViewportInPixels() const {
    if (const auto canvas = m_target ? m_target->GetCanvas() : nullptr) {
        const Rect area = canvas->OnScreen(m_target->Object(), m_target->Object().LocalRect());
        return {glm::round(area.min), glm::round(area.max)};
    }
    const glm::vec2 screen(GetEngine().GetScreen().Size());
    return {glm::round(m_viewport.min * screen), glm::round(m_viewport.max * screen)};
}

float Camera::Aspect() const {
    const glm::vec2 size = ViewportInPixels().Size();
    return size.y > 0 ? size.x / size.y : 1;
}

void Camera::SetClear(CameraClear clear, const Colour& background) {
    m_clear = clear;
    m_background = background;
}

glm::mat4 Camera::View() const {
    const glm::mat3 turned = glm::mat3_cast(glm::conjugate(Object().Rotation()));
    return glm::translate(glm::mat4(turned), -Object().Position());
}

glm::mat4 Camera::Projection() const {
    const float width = m_orthographicSize * Aspect();
    return m_isOrthographic ? glm::orthoLH_NO(-width, width, -m_orthographicSize, m_orthographicSize, m_near, m_far)
                            : glm::perspectiveLH_NO(glm::radians(m_fieldOfView), Aspect(), m_near, m_far);
}

float Camera::PixelsPerUnit(const glm::vec3& worldPoint) const {
    float halfHeight = m_orthographicSize;
    if (!m_isOrthographic) {
        const float distance = glm::dot(worldPoint - Object().Position(), Object().Forward());
        halfHeight = std::tan(glm::radians(m_fieldOfView) / 2) * std::max(distance, m_near);
    }
    return ViewportInPixels().Size().y / (2 * halfHeight);
}

glm::vec3 Camera::WorldToScreen(const glm::vec3& worldPoint) const {
    const glm::vec3 seen = glm::conjugate(Object().Rotation()) * (worldPoint - Object().Position());
    const Rect view = ViewportInPixels();
    const float halfHeight = m_isOrthographic ? m_orthographicSize : std::tan(glm::radians(m_fieldOfView) / 2) * seen.z;
    return {view.Centre() + glm::vec2(seen) * (view.Size().y / (2 * halfHeight)), seen.z};
}

glm::vec3 Camera::ScreenToWorld(const glm::vec3& screenPoint) const {
    const Rect view = ViewportInPixels();
    const float halfHeight = m_isOrthographic ? m_orthographicSize : std::tan(glm::radians(m_fieldOfView) / 2) * screenPoint.z;
    const glm::vec2 seen = (glm::vec2(screenPoint) - view.Centre()) * (2 * halfHeight / view.Size().y);
    return Object().Position() + Object().Rotation() * glm::vec3(seen, screenPoint.z);
}

Ray Camera::ScreenRay(glm::vec2 screenPoint) const {
    const glm::vec3 origin = ScreenToWorld(screenPoint);
    return {origin, glm::normalize(ScreenToWorld(glm::vec3(screenPoint, m_near + 1)) - origin)};
}

bool Camera::IsVisible(const Bounds& bounds) const { return CameraView(*this).Contains(bounds); }

void Camera::OnEnabled() { GetEngine().GetDrawing().Add(*this); }
void Camera::OnDisabled() { GetEngine().GetDrawing().Remove(*this); }

void Camera::Describe(Fields& f) {
    f("Main", m_isMain)("Orthographic", m_isOrthographic)("OrthographicSize", m_orthographicSize)("FieldOfView", m_fieldOfView);
    f("Near", m_near)("Far", m_far)("Depth", m_depth)("Viewport", m_viewport)("Clear", m_clear, FieldStyle::ByName);
    f("Background", m_background)("Layers", m_layers);
}

}  // namespace engine
