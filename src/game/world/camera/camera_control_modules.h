#pragma once

#include "engine/base/listeners.h"
#include "game/world/camera/tween_specification.h"
#include "game/world/camera/world_camera_service.h"

namespace world {

class FollowCameraSettings;
class WorldPlayerProvider;

// A module that keeps the camera while it is active.
class WorldCameraControlModule : public IWorldCameraControlModule {
public:
    bool Active() const { return static_cast<bool>(m_camera); }

    void OnActivated(WorldCamera& camera) override { m_camera = camera; }
    void OnDeactivated() override { m_camera = nullptr; }

protected:
    engine::Maybe<WorldCamera> m_camera;
};

// Moves the camera round the board, level with the player's token.
class WorldCameraFollowControlModule : public WorldCameraControlModule {
public:
    // The distance of a view whose focus is the camera's own place.
    static constexpr float k_distanceEpsilon = 0.001f;

    WorldCameraFollowControlModule(const FollowCameraSettings& settings, const WorldPlayerProvider& playerProvider)
        : m_cameraSettings(settings), m_playerProvider(playerProvider) {}

    void OnActivated(WorldCamera& camera) override;
    void OnDeactivated() override;
    void Update(float deltaTime) override;

private:
    void SetTargets();

    const FollowCameraSettings& m_cameraSettings;
    const WorldPlayerProvider& m_playerProvider;
    float m_angleChangeSpeed = 0;
};

// Flies the camera to a view. The flight begins when the module gets the camera, from wherever that is.
class WorldCameraTweenControlModule : public WorldCameraControlModule {
public:
    using TweenSpecification = world::TweenSpecification;

    // Sets the flight, which begins anew while the module is active.
    void SetTween(const TweenSpecification& spec);
    // Sets a flight on which the camera circles what it flies to, so that it stays in sight.
    void SetTweenRoundFocus(const WorldCamera& camera, const TweenSpecification& flight);
    // Sets a flight to this place, however far across the board. On it the camera circles what it looks at: if it only moved and turned,
    // it would have its back to the board half-way. `flight` says how fast it goes.
    void SetTweenRoundBoard(const WorldCamera& camera, const WorldCameraPosition& end, TweenSpecification flight);
    // Sets values that the camera takes on before each flight.
    void SetCameraSettings(const WorldCameraSettings& settings);
    void SetRate(TweenRateMode mode, float value);
    // Goes to the flight's end at once, while the module is active.
    void Skip();

    // Whether the flight goes on. A flight to a moving focus completes on its arrival, but goes on tracking the focus.
    bool Tweening() const { return m_tweening; }
    bool Completed() const { return m_completed; }

    engine::Listeners<> TweenStartedEvent;
    engine::Listeners<> TweenEndedEvent;

    void OnActivated(WorldCamera& camera) override;
    void OnDeactivated() override;
    void Update(float deltaTime) override;

private:
    // Has the next flight begin with a focus that lies `reach` before the camera, without moving the camera.
    void BeginWithFocusAt(const WorldCamera& camera, float reach);

    // The rate of a flight that ends in its first update.
    static constexpr float k_atOnce = -1;

    void StartTween();
    static float CalculateRateForDuration(float seconds) { return seconds > 0 ? 1 / seconds : k_atOnce; }
    float CalculateRateForAverageSpeed(float speed) const;

    std::optional<TweenSpecification> m_tweenSpec;
    std::optional<WorldCameraSettings> m_settings;
    float m_progress = 1;
    float m_rate = 0;  // progress per second
    bool m_endless = false;
    bool m_tweening = false;
    bool m_completed = false;
};

// Holds the camera still or, with damping, lets it glide out.
class WorldCameraPassiveControlModule : public WorldCameraControlModule {
public:
    float Damping = 0;  // the share of its speed that is left after a second

    bool DampingEnabled() const { return Damping > 0; }

    void Update(float deltaTime) override;
};

// Turns the camera where it stands, once.
class WorldCameraTweenDirectionControlModule : public WorldCameraControlModule {
public:
    // `speed` is progress per second; below 0 it turns at once.
    WorldCameraTweenDirectionControlModule(float speed, const glm::vec3& targetForward, EaseCurve easeType)
        : m_speed(speed), m_targetForward(targetForward), m_focusTweeningFunction(easeType) {}

    bool Completed() const { return m_completed; }

    void OnActivated(WorldCamera& camera) override;
    void OnDeactivated() override;
    void Update(float deltaTime) override;

private:
    const float m_speed;
    const glm::vec3 m_targetForward;
    const EaseCurve m_focusTweeningFunction;
    glm::vec3 m_startingForward{0};
    float m_progress = 0;
    bool m_completed = false;
};

// Lets an object of the scene carry the camera.
class WorldCameraParentNodeControlModule : public WorldCameraControlModule {
public:
    explicit WorldCameraParentNodeControlModule(engine::SceneObject& attachmentNode);

    void OnActivated(WorldCamera& camera) override;
    void OnDeactivated() override;
    void Update(float) override {}

private:
    const engine::Ref<engine::SceneObject> m_attachmentNode;
};

}  // namespace world
