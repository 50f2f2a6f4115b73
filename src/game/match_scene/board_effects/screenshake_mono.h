#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/views/bridge/scene_effects.h"

namespace match_scene {

// Jitters the board's camera for a while, and widgets with it where the kind of shake says so. It moves them when the
// frame has placed them, and puts them back.
class ScreenshakeMono : public engine::Component, public match3::IScreenshake, public engine::ILateUpdated {
public:
    struct ScreenshakeSettings {
        std::string screenshakeType;
        float screenshakeDuration = 0;   // seconds
        float screenshakeMagnitude = 0;  // units of the world a second
        bool shakeUI = false;

        void Describe(engine::Fields& f);
    };

    // The shake runs after everything that places the camera.
    int OrderNumber() const override { return 2000; }

    // Chooses the kind of shake that AddOwner starts. A longer one lengthens the shake that runs; an unknown name shakes nothing.
    void SetScreenshakeSettings(std::string_view screenshakeType) override;
    void AddOwner(const void* owner) override;
    void RemoveOwner(const void*) override {}

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    struct Displaced {
        engine::Ref<engine::SceneObject> object;
        glm::vec3 rest, shaken;
    };

    void PutBack();
    void Displace(engine::SceneObject& object, const glm::vec3& offset);

    std::vector<ScreenshakeSettings> m_screenshakeSettings;
    engine::Ref<engine::SceneObject> m_cameraTransform;
    std::vector<engine::Ref<engine::SceneObject>> m_UITransforms;

    bool m_isScreenShaking = false;
    ScreenshakeSettings m_currentScreenshakeSettings;
    float m_elapsedTime = 0;
    float m_totalTime = 0;
    std::vector<Displaced> m_displaced;
};

}  // namespace match_scene
