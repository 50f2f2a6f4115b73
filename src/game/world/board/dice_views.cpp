/*
 * Replays recorded throws for dice whose results are already known. DiceRollerView starts Roll on
 * each die that has a face, waits for all of them, then plays the hide animation on the whole set.
 * Roll puts the die on its landing target, turns the mesh to the wanted face, and lets a recording
 * move the holder. Dice that share playback data mark the recording they use, so that others
 * choose a different one while any is free.
 */
#include "game/world/board/dice_views.h"

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/base/main_loop.h"
#include "engine/base/numbers.h"
#include "engine/base/rotation.h"
#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "rules/board/framework/dice_roller.h"

namespace world {

static const engine::Registered<PhysicsDicePlaybackData> s_physicsDicePlaybackData;
static const engine::Registered<DieViewPlayback> s_dieViewPlayback;

void PhysicsDiceRecordingFrame::Describe(engine::Fields& f) { f("Position", Position)("Rotation", Rotation); }

// Takes the last pose off every frame, so the throw ends at the origin. If it ended at (2, 0, 5),
// a frame at (3, 4, 5) moves to (1, 4, 0). The heading, y, is left alone. A second run changes
// nothing.
void PhysicsDiceRecording::NormaliseFrames() {
    if (Frames.empty()) return;
    const PhysicsDiceRecordingFrame last = Frames.back();
    for (PhysicsDiceRecordingFrame& frame : Frames) {
        frame.Position -= last.Position;
        frame.Rotation -= glm::vec3(last.Rotation.x, 0, last.Rotation.z);
    }
}

void PhysicsDiceRecording::Describe(engine::Fields& f) { f("Frames", Frames); }

PhysicsDiceRecording& PhysicsDicePlaybackData::GetRandomRecording(engine::Random& random) {
    engine::List<PhysicsDiceRecording*> free;
    for (PhysicsDiceRecording& recording : Recordings) {
        if (!recording.IsPlaying) free.Add(&recording);
    }
    // When every recording is in use, one is shared rather than making the die wait.
    return free.empty() ? random.Choose(Recordings) : *random.Choose(free);
}

void PhysicsDicePlaybackData::ValidatePositions() {
    for (PhysicsDiceRecording& recording : Recordings) recording.NormaliseFrames();
}

void PhysicsDicePlaybackData::Describe(engine::Fields& f) { f("Recordings", Recordings); }

engine::Task<> DieViewPlayback::Roll(int rollValue) {
    if (!m_landTarget) {
        foundation::LogUtils::ErrorLog("Land Target not found", true);
        co_return;
    }
    // The hide animation of the previous throw may have left its mark on the die, so its first
    // pose is restored before the die is shown.
    ResetHideAnimation();
    ToggleVisibility(true);
    Object().SetPosition(m_landTarget->Position());
    Object().SetRotation(m_landTarget->Rotation());
    // The holder is levelled before the mesh gets its face, so that the pose left by an earlier
    // throw doesn't mix into it.
    m_dieMeshHolder->SetLocalEuler({0, 0, 0});
    // Faces count from 1 and the list from 0, so a 6 uses entry 5. The value must be at least 1,
    // which HandleRolledAmountUpdate sees to.
    m_dieMesh->SetEuler(m_faceRotations[static_cast<std::size_t>(rollValue - 1)]);

    // Held here for the whole throw, since the recording is a reference into this data and has to
    // outlast the waits below.
    const engine::Shared<PhysicsDicePlaybackData> data = m_playbackData;
    PhysicsDiceRecording& recording = data->GetRandomRecording(GetEngine().Random());
    recording.IsPlaying = true;
    const engine::Undo release([&recording] { recording.IsPlaying = false; });
    // Time is added before the pose is set, so the last pass goes beyond the end and shows the
    // final pose. With a duration of 1 and steps of 0.4, the progress is 0.4, 0.8 and 1.2. A
    // duration of 0 still gets one pass, at progress 1.
    for (float elapsed = 0; elapsed <= m_playbackDuration;) {
        elapsed += m_useFixedTime ? engine::FrameTime::k_fixedStep : GetEngine().Time().Delta();
        PlaybackRecording(recording, m_playbackDuration > 0 ? elapsed / m_playbackDuration : 1);
        if (m_useFixedTime) {
            co_await engine::FixedStep();
        } else {
            co_await engine::NextFrame();
        }
    }
}

void DieViewPlayback::PlaybackRecording(const PhysicsDiceRecording& recording, float progress) {
    const float place = static_cast<float>(recording.Frames.size()) * progress;
    // With 5 frames and progress 0.5 the place is 2.5, so next is 3 and the pose is halfway from
    // frame 2 to 3. From place 4 on, which is progress 0.8, the share is clamped to 1 and the last
    // frame is held. The lower bound of 1 keeps next - 1 valid at the start; a recording needs at
    // least two frames.
    const auto next = static_cast<std::size_t>(std::max(std::min(engine::ToInt(std::ceil(place)), recording.Frames.Count() - 1), 1));
    const PhysicsDiceRecordingFrame &from = recording.Frames[next - 1], &to = recording.Frames[next];
    const float share = glm::clamp(place - static_cast<float>(next - 1), 0.f, 1.f);
    m_dieMeshHolder->SetLocalPosition(glm::mix(from.Position, to.Position, share));
    m_dieMeshHolder->SetLocalRotation(
        glm::slerp(engine::RotationFromDegrees(from.Rotation), engine::RotationFromDegrees(to.Rotation), share));
}

void DieViewPlayback::Destroy() { Object().Destroy(); }

void DieViewPlayback::ToggleVisibility(bool isVisible) { Object().SetActive(isVisible); }

void DieViewPlayback::PlayHideAnimation() { m_animation->Play(); }

void DieViewPlayback::ResetHideAnimation() {
    m_animation->Stop();
    // Stopping a clip doesn't by itself bring back the pose it began with; sampling it at 0 does.
    m_animation->Sample(m_animation->DefaultClip(), 0);
}

void DieViewPlayback::Describe(engine::Fields& f) {
    f("FaceRotations", m_faceRotations)("DieMesh", m_dieMesh)("DieMeshHolder", m_dieMeshHolder)("LandTarget", m_landTarget);
    f("PlaybackData", m_playbackData)("PlaybackDuration", m_playbackDuration)("UseFixedTime", m_useFixedTime)("Animation", m_animation);
}

void DiceRollerView::OnDiceSetChanged(const engine::List<board::IDie*>& diceSet) {
    m_diceViews.clear();
    // Casting to a reference throws std::bad_cast if a die has another kind of view.
    for (const board::IDie* die : diceSet) m_diceViews.Add(dynamic_cast<DieViewPlayback&>(die->View()));
}

engine::Task<> DiceRollerView::HandleRolledAmountUpdate(engine::List<board::IDie*> rolledDice) {
    std::vector<engine::Task<>> throws;
    for (const board::IDie* die : rolledDice) {
        const bool hasFace = die->Result() > 0;  // a roll that couldn't be decided leaves the die without a face
        if (hasFace) throws.push_back(die->View().Roll(die->Result()));
    }
    co_await engine::WhenAll(throws);
    // Goes over the whole set, so dice that weren't thrown get the animation too.
    for (const auto& view : m_diceViews) view->PlayHideAnimation();
}

}  // namespace world
