#pragma once

#include <glm/vec3.hpp>
#include <optional>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class SceneObject;
}

namespace presentation {

// Turns an object towards its viewer.
class BillboardController {
public:
    explicit BillboardController(engine::SceneObject& target, bool lockX = false, bool lockZ = false);

    // Turns the object away from a place in the world.
    void UpdateFromPosition(const glm::vec3& position);
    void UpdateFromDirection(const glm::vec3& direction);

private:
    engine::SceneObject& m_target;
    const glm::vec3 m_rotationAxis;
};

// Keeps an object facing the same way as another one, such as the camera, whatever clips do to its parents.
class BillboardMono : public engine::Component, public engine::ILateUpdated {
public:
    void SetFocusTransform(engine::Ref<engine::SceneObject> focus) { m_focusTransform = std::move(focus); }

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { m_controller.emplace(Object()); }

private:
    engine::Ref<engine::SceneObject> m_focusTransform;
    std::optional<BillboardController> m_controller;
};

class BillboardMainCameraMono : public BillboardMono {
protected:
    // Finds the main camera only now: it may be made by the same template.
    void OnStarted() override;
};

}  // namespace presentation
