/*
 * Turns objects to face along a viewer's direction. BillboardMono hands its focus object's forward
 * vector to its controller in each late update, and the main camera variant only supplies that
 * focus when it starts.
 */
#include "kit/presentation/particles/billboard.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_object.h"

namespace presentation {

static const engine::Registered<BillboardMono> s_billboard;
static const engine::Registered<BillboardMainCameraMono> s_mainCameraBillboard;

BillboardController::BillboardController(engine::SceneObject& target, bool lockX, bool lockZ)
    : m_target(target), m_rotationAxis(lockX ? 0 : 1, 1, lockZ ? 0 : 1) {}

void BillboardController::UpdateFromPosition(const glm::vec3& position) {
    // The difference points from the given place to the object. Locked axes are 0 in
    // m_rotationAxis, which only this method passes on.
    m_target.LookAlong(m_target.Position() - position, m_rotationAxis);
}
void BillboardController::UpdateFromDirection(const glm::vec3& direction) { m_target.LookAlong(direction); }

void BillboardMono::Describe(engine::Fields& f) { f("FocusTransform", m_focusTransform); }

void BillboardMono::OnLateUpdate() {
    // Without a focus the object keeps its last rotation.
    if (m_focusTransform) m_controller->UpdateFromDirection(m_focusTransform->Forward());
}

void BillboardMainCameraMono::OnStarted() {
    const auto camera = engine::Camera::Main(Object().GetStage());
    SetFocusTransform(camera ? &camera->Object() : nullptr);
}

}  // namespace presentation
