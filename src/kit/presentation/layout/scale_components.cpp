/*
 * Sets the scale or size of an object from something else: the view's width at its depth, the
 * height of a parent or screen, or the size of another widget. The camera and friend variants work
 * only when ForceUpdate runs. The vertical fit also checks in each frame, but follows height
 * changes only between a first scaling and a restore.
 */
#include "kit/presentation/layout/scale_components.h"

#include <glm/geometric.hpp>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/foundation/scene/camera_utils.h"

namespace presentation {

namespace {

const engine::Registered<ScaleWithCameraForward> s_withCamera;
const engine::Registered<ScaleToFitVerticallyInParent> s_inParent;
const engine::Registered<ScaleWithFriend> s_withFriend;

}  // namespace

void ScaleWithCameraForward::Describe(engine::Fields& f) {
    f("Multiplier", m_multiplier)("Offset", m_offset)("Maximum", m_maximum)("Camera", m_camera)("Transform", m_transform);
}

void ScaleWithCameraForward::Init(engine::Camera& camera) {
    m_camera = camera;
    ForceUpdate();
}

void ScaleWithCameraForward::ForceUpdate() {
    engine::SceneObject& scaled = m_transform ? *m_transform : Object();
    const engine::SceneObject& eye = m_camera->Object();
    // Depth along the view direction, not the straight distance, so moving sideways across the
    // view leaves the scale alone.
    const float depth = glm::dot(scaled.Position() - eye.Position(), eye.Forward());
    const float halfWidth = depth * std::tan(foundation::CameraUtils::HalfHorizontalFOVRadians(*m_camera));
    // At depth 10 and a half angle of 45 degrees the half width is 10; multiplier 0.1 and offset
    // 0.5 then give a scale of 1.5.
    scaled.SetLocalScale(glm::vec3(std::min(m_offset + m_multiplier * halfWidth, m_maximum)));
}

void ScaleToFitVerticallyInParent::Describe(engine::Fields& f) {
    f("Parent", m_parent)("MinimumScale", m_minimumScale)("MaximumScale", m_maximumScale);
}

void ScaleToFitVerticallyInParent::OnUpdate() {
    const bool isAskedFor = m_updateCount > 0;
    if (isAskedFor) --m_updateCount;
    // Until the first scaling m_fittedHeight is empty, so a change of height alone does nothing.
    if (isAskedFor || (m_fittedHeight && m_fittedHeight != GetParentHeight())) UpdateScale();
}

// The parent's height; where no parent is set, that of the canvas, which covers the screen and in whose units widgets are measured.
float ScaleToFitVerticallyInParent::GetParentHeight() const {
    if (m_parent && m_parent->HasRect()) return m_parent->LocalRect().Size().y;
    // Climbs to the topmost ancestor that has a rectangle; it counts only if it carries a canvas,
    // otherwise the screen's height in pixels is used.
    const engine::SceneObject* top = &Object();
    while (top->Parent() && top->Parent()->HasRect()) top = top->Parent().Get();
    const bool isOnCanvas = top != &Object() && top->Find<engine::Canvas>();
    return isOnCanvas ? top->LocalRect().Size().y : static_cast<float>(GetEngine().GetScreen().Size().y);
}

void ScaleToFitVerticallyInParent::UpdateScale() {
    // Stored once, before the first change, so later scalings cannot replace it with a fitted
    // scale.
    if (!m_originalScale) m_originalScale = Object().LocalScale();
    m_fittedHeight = GetParentHeight();
    const float fitting = *m_fittedHeight * foundation::MathExtensions::Reciprocal(Object().LocalRect().Size().y);
    // A parent of 900 over an own height of 600 asks for 1.5, which a maximum of 1.2 cuts to 1.2.
    // The inner max keeps the bounds in order, as std::clamp requires; a maximum below the minimum
    // yields the minimum.
    const float scale = std::clamp(fitting, m_minimumScale, std::max(m_minimumScale, m_maximumScale));
    Object().SetLocalScale({scale, scale, 1});
}

void ScaleToFitVerticallyInParent::RestoreOriginalScale() {
    // Without a fitted height OnUpdate no longer reacts to the parent.
    m_fittedHeight.reset();
    if (m_originalScale) Object().SetLocalScale(*m_originalScale);
}

void ScaleWithFriend::Describe(engine::Fields& f) {
    f("ScaleHorizontal", m_scaleHorizontal)("ScaleVertical", m_scaleVertical)("ScaleMultiplier", m_scaleMultiplier);
    f("Padding", m_padding)("MyTransform", m_myTransform)("FriendTransform", m_friendTransform);
}

void ScaleWithFriend::ForceUpdate() {
    engine::SceneObject& sized = m_myTransform ? *m_myTransform : Object();
    // A friend 200 wide with factor 1.5 and padding 10 gives 310. Each axis is written only if its
    // flag is set.
    const glm::vec2 size = m_friendTransform->Placement().sizeDelta * m_scaleMultiplier + m_padding;
    engine::RectPlacement placement = sized.Placement();
    if (m_scaleHorizontal) placement.sizeDelta.x = size.x;
    if (m_scaleVertical) placement.sizeDelta.y = size.y;
    sized.SetPlacement(placement);
}

}  // namespace presentation
