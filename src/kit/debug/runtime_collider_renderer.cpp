#include "kit/debug/runtime_collider_renderer.h"

#include "engine/app/engine.h"
#include "engine/base/type_name.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/input/collider.h"
#include "engine/scene/stage.h"
#include "kit/foundation/log_utils.h"

namespace debug {

namespace {

constexpr float k_secondsBetweenUpdates = 1;
constexpr int k_overEverything = 5000;

struct Shape {
    std::shared_ptr<engine::Mesh> mesh;
    glm::vec3 centre{0}, scale{1}, euler{0};
};

std::optional<Shape> ShapeOf(const engine::Collider& collider) {
    if (dynamic_cast<const engine::BoxCollider*>(&collider) || dynamic_cast<const engine::MeshCollider*>(&collider)) {
        const engine::Bounds box = collider.LocalBounds();
        return Shape{engine::Mesh::Cube(), box.Centre(), box.Size()};
    }
    if (const auto* sphere = dynamic_cast<const engine::SphereCollider*>(&collider))
        return Shape{engine::Mesh::Sphere(), sphere->Centre(), glm::vec3(2 * sphere->Radius())};
    if (const auto* capsule = dynamic_cast<const engine::CapsuleCollider*>(&collider)) {
        using Axis = engine::CapsuleCollider::Axis;
        const float width = 2 * capsule->Radius(), height = std::max(capsule->Radius(), capsule->Height() / 2);
        const glm::vec3 turn = capsule->Direction() == Axis::X   ? glm::vec3(0, 0, 90)
                               : capsule->Direction() == Axis::Z ? glm::vec3(90, 0, 0)
                                                                 : glm::vec3(0);
        return Shape{engine::Mesh::Capsule(), capsule->Centre(), {width, height, width}, turn};
    }
    return {};
}

bool HasShapes(const engine::SceneObject& object) {
    return std::ranges::any_of(object.Children(),
                               [](const engine::SceneObject* child) { return static_cast<bool>(child->Find<RuntimeColliderRenderer>()); });
}

}  // namespace

void RuntimeColliderRenderer::Init(const engine::SceneObject& collidersObject, const std::shared_ptr<engine::Material>& material) {
    for (const engine::Collider* collider : collidersObject.FindAll<engine::Collider>()) CreateRendererForCollider(*collider, material);
}

void RuntimeColliderRenderer::CreateRendererForCollider(const engine::Collider& collider,
                                                        const std::shared_ptr<engine::Material>& material) {
    const auto shape = ShapeOf(collider);
    if (!shape) {
        const std::string type = engine::FullTypeName(typeid(collider));
        return foundation::LogUtils::ErrorLog(type + " is not a supported collider type for debug rendering", /*withoutException*/ true);
    }
    shape->mesh->normals.clear();  // without normals the back of the shape is drawn, too
    engine::SceneObject& object = Object().GetStage().Create("Shape", &Object());
    object.SetLayer(Object().Layer());
    object.SetLocalPosition(shape->centre);
    object.SetLocalScale(shape->scale);
    object.SetLocalEuler(shape->euler);
    auto& renderer = object.Add<engine::MeshRenderer>();
    renderer.SetMesh(shape->mesh);
    renderer.SetSharedMaterial(material);
    renderer.SetSortingLayer(k_overEverything);
}

RuntimeColliderRendererService::RuntimeColliderRendererService(engine::Engine& engine)
    : m_engine(engine), m_lineMaterial(std::make_shared<engine::Material>()) {
    m_lineMaterial->SetColour({1, 0, 1, 0.3f});
}

void RuntimeColliderRendererService::SetEnabled(bool enabled) {
    m_enabled = enabled;
    if (enabled) return;
    for (RuntimeColliderRenderer* shapes : m_engine.GetStage().FindAll<RuntimeColliderRenderer>()) shapes->Object().Destroy();
}

void RuntimeColliderRendererService::HandleUpdate(float dt) {
    if (!m_enabled) return;
    m_timeToNextUpdate -= dt;
    if (m_timeToNextUpdate > 0) return;
    RefreshColliders();
    m_timeToNextUpdate = k_secondsBetweenUpdates;
}

void RuntimeColliderRendererService::RefreshColliders() {
    if (!engine::Camera::Main(m_engine.GetStage())) return;
    for (const engine::Collider* collider : m_engine.GetColliders().All()) {
        engine::SceneObject& object = collider->Object();
        if (HasShapes(object)) continue;
        engine::SceneObject& shapes = m_engine.GetStage().Create("Colliders", &object);
        shapes.SetLayer(object.Layer());
        shapes.Add<RuntimeColliderRenderer>().Init(object, m_lineMaterial);
    }
}

}  // namespace debug
