#pragma once

#include <glm/gtc/quaternion.hpp>

#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
class Collider;
struct Ray;
class SpriteRenderer;
}  // namespace engine

namespace presentation {
class AnimationFSMMono;
class AudioTrigger;
}  // namespace presentation

namespace world {

// One of the tokens that a new player can choose.
class SelectableBoardTokenMono : public engine::Component {
public:
    engine::Ref<engine::SceneObject> Token;  // its model
    std::string TokenKey;                    // a name of BoardTokenEnum

    bool IntersectsRay(const engine::Ray& ray) const;
    void PlayAnimation(std::string_view name) const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Collider> m_collider;
    engine::Ref<presentation::AnimationFSMMono> m_animation;
};

// A wheel of tokens that slides before the camera, over the darkened board. The one that is touched moves to the middle while the
// others shrink away, and then flies to its place on the board. Only `Presented` waits for the player; the other phases are timed.
class BoardTokenSelectionView : public engine::Component, public engine::IUpdated {
public:
    enum class StateEnum { Dismissed, Presenting, Presented, Selecting, Selected, Dispatching, Complete };

    void Present();
    StateEnum State() const { return m_state; }
    void SetInteractionsAllowed(bool areAllowed) { m_allowInteractions = areAllowed; }

    void SelectToken(SelectableBoardTokenMono& token);
    // Chooses the first token, once the player could choose: for runs in which the game plays itself.
    bool TryDebugSelectAToken();

    // Listeners hear the token's key: when it is touched, and when it has arrived.
    engine::Listeners<const std::string&> BoardTokenSelectedEvent;
    engine::Listeners<const std::string&> BoardTokenDispatchedEvent;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    struct Pose {
        glm::vec3 position;
        glm::quat rotation;
        float scale;
    };

    // Remembers the template's colours and places.
    void Init();
    void SetState(StateEnum state);
    void UpdateState(float deltaTime);
    void Enter();
    // Goes on with the phase; true when it is over.
    bool IncreaseProgress(float deltaTime, float duration);
    // Whether the phase has lasted so many of its seconds.
    bool HasReached(float seconds, float duration) const { return m_progress * duration >= std::min(seconds, duration); }

    void Dismiss();
    void ShowWheel(float share);
    void LookForTouch();
    void SingleOut();
    void Fly();

    engine::Ref<engine::Camera> m_camera;
    float m_dismissedDistance = -5;
    float m_presentedDistance = 5;
    float m_presentDuration = 0.5f;
    float m_selectDuration = 0.5f;
    float m_selectParticleStartTime = 0.3f;
    float m_selectedDuration = 0.5f;
    float m_dispatchDuration = 1;
    float m_dispatchDarkenerFadeDuration = 0.3f;
    float m_dispatchParticleEndTime = 0.1f;
    engine::Ref<engine::SceneObject> m_selectionWheelTransform;
    engine::List<engine::Ref<SelectableBoardTokenMono>> m_selectableTokens;
    engine::Ref<engine::SpriteRenderer> m_darkener;
    engine::Ref<engine::SceneObject> m_selectionParticleEffect;
    engine::Ref<engine::SceneObject> m_dispatchLocation;
    engine::Ref<presentation::AudioTrigger> m_selectionAudioTrigger;

    std::optional<engine::Colour> m_originalDarkenerColour;  // none before Init
    engine::List<glm::vec3> m_originalPositions;
    StateEnum m_state = StateEnum::Dismissed;
    bool m_newState = false;
    float m_progress = 0;
    bool m_allowInteractions = false;
    engine::Ref<SelectableBoardTokenMono> m_selectedToken;
    Pose m_takeOff{};
};

}  // namespace world
