#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "rules/board/framework/board_views.h"

namespace engine {
class ClipPlayer;
class Random;
}  // namespace engine

namespace world {

struct PhysicsDiceRecordingFrame {
    glm::vec3 Position{0};
    glm::vec3 Rotation{0};  // degrees

    void Describe(engine::Fields& f);
};

// One throw, as poses at equal distances in time.
struct PhysicsDiceRecording {
    engine::List<PhysicsDiceRecordingFrame> Frames;
    bool IsPlaying = false;

    // Shifts the throw so that it ends on its target without a tilt, at whatever heading.
    void NormaliseFrames();

    void Describe(engine::Fields& f);
};

class PhysicsDicePlaybackData : public engine::Asset {
public:
    engine::List<PhysicsDiceRecording> Recordings;

    // Picks a recorded throw by chance: one that no other die is playing, while there are such.
    PhysicsDiceRecording& GetRandomRecording(engine::Random& random);
    // Shifts all recordings so that they end on their target without a tilt. For whoever records throws.
    void ValidatePositions();

    void Describe(engine::Fields& f) override;
};

// A die. Its face is decided before it is thrown: it replays a recorded throw, turned beforehand so that this face ends on top.
class DieViewPlayback : public engine::Component, public board::IDieView {
public:
    float RollDuration() const override { return m_playbackDuration; }
    void Initialise() override { ToggleVisibility(false); }
    engine::Task<> Roll(int rollValue) override;
    void Destroy() override;

    void ToggleVisibility(bool isVisible);
    // The pose at a share of the throw; the last one is held at the end.
    void PlaybackRecording(const PhysicsDiceRecording& recording, float progress);
    void PlayHideAnimation();
    void ResetHideAnimation();

    void Describe(engine::Fields& f) override;

private:
    engine::List<glm::vec3> m_faceRotations;  // degrees that bring each face on top, 1 first
    engine::Ref<engine::SceneObject> m_dieMesh;
    engine::Ref<engine::SceneObject> m_dieMeshHolder;  // the part of the die that a recorded throw moves
    engine::Ref<engine::SceneObject> m_landTarget;
    engine::Shared<PhysicsDicePlaybackData> m_playbackData;
    float m_playbackDuration = 1;
    bool m_useFixedTime = false;
    engine::Ref<engine::ClipPlayer> m_animation;
};

// Throws all dice at once, and has them taken away when the last one lies still.
class DiceRollerView : public engine::Living, public board::IDiceRollerView {
public:
    void Initialise(const engine::List<board::IDie*>& diceSet) override { OnDiceSetChanged(diceSet); }
    void OnDiceSetChanged(const engine::List<board::IDie*>& diceSet) override;
    engine::Task<> HandleRolledAmountUpdate(engine::List<board::IDie*> rolledDice) override;

private:
    engine::List<engine::Ref<DieViewPlayback>> m_diceViews;
};

}  // namespace world
