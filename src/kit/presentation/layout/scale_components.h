#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace presentation {

// Keeps an object of the world equally large in the view, however far the camera is.
class ScaleWithCameraForward : public engine::Component {
public:
    void Init(engine::Camera& camera);
    // Called when the camera or the object has moved.
    void ForceUpdate();
    void Describe(engine::Fields& f) override;

private:
    float m_multiplier = 1;
    float m_offset = 0;
    float m_maximum = 999;
    engine::Ref<engine::Camera> m_camera;
    engine::Ref<engine::SceneObject> m_transform;  // the own object when the template names none
};

// Scales a widget to the height of another one, or of the screen, when it is asked to, and from then on whenever that height changes.
class ScaleToFitVerticallyInParent : public engine::Component, public engine::IUpdated {
public:
    // Scales the widget in each of the next `count` frames.
    void SetUpdateCount(int count) { m_updateCount = count; }
    void UpdateScale();
    // Gives the widget the scale that it had before the first time, until it is asked to scale again.
    void RestoreOriginalScale();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    float GetParentHeight() const;

    engine::Ref<engine::SceneObject> m_parent;
    float m_minimumScale = 1;
    float m_maximumScale = 1;
    std::optional<glm::vec3> m_originalScale;
    std::optional<float> m_fittedHeight;  // the parent's height at the last scaling; none while the widget has its own scale
    int m_updateCount = 0;
};

// Gives a widget the size of another one, with a factor and some padding.
class ScaleWithFriend : public engine::Component {
public:
    void ForceUpdate();
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { ForceUpdate(); }

private:
    bool m_scaleHorizontal = false;
    bool m_scaleVertical = false;
    glm::vec2 m_scaleMultiplier{1};
    glm::vec2 m_padding{0};
    engine::Ref<engine::SceneObject> m_myTransform;  // the own object when the template names none
    engine::Ref<engine::SceneObject> m_friendTransform;
};

}  // namespace presentation
