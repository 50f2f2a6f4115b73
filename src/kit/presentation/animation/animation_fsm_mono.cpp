/*
 * Maps state names to clips and drives one clip player with them. Entering a state looks up its
 * clip, makes it the player's default, starts it and then records the name, which raises
 * StateChanged. Skipping and stopping go through the same recording step, so listeners hear of
 * them too.
 */
#include "kit/presentation/animation/animation_fsm_mono.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace presentation {

namespace {

const engine::Registered<AnimationFSMMono> s_animationFsmMono;

}  // namespace

void AnimationFSMMono::Describe(engine::Fields& f) { f("Animator", m_animator)("States", m_states); }

engine::ClipPlayer& AnimationFSMMono::Animator() const {
    // Looked up on first use and kept, which is why the field is mutable in a const method.
    if (!m_animator) m_animator = Object().Find<engine::ClipPlayer>().Get();
    return *m_animator;
}

std::shared_ptr<engine::Clip> AnimationFSMMono::TryGetClipForState(std::string_view stateName) const {
    const auto* clip = m_states.Find(stateName);
    return clip ? *clip : nullptr;
}

float AnimationFSMMono::TryGetDurationOfState(std::string_view stateName) const {
    const auto clip = TryGetClipForState(stateName);
    return clip ? clip->Length() : 0;
}

void AnimationFSMMono::GoToState(std::string_view stateName) {
    const auto clip = TryGetClipForState(stateName);
    if (!clip) return;
    Animator().SetDefaultClip(clip);
    // A player that is switched off shows the clip's last pose at once.
    if (!Animator().Play()) Animator().Sample(clip, clip->Length());
    SetCurrentState(std::string(stateName));
}

engine::Maybe<engine::ClipPlayback> AnimationFSMMono::TryGoToState(std::string_view stateName, float speedOverride,
                                                                   float normalisedStartTime) {
    const auto clip = TryGetClipForState(stateName);
    if (!clip) return {};
    Animator().SetDefaultClip(clip);
    const auto playback = Animator().PlayAlongside(clip);
    if (playback) {
        playback->speed = speedOverride;
        playback->SetNormalisedTime(normalisedStartTime);
    }
    // The state is entered even if the player gave no playback; the caller then gets none back,
    // and speed and start time have no effect.
    SetCurrentState(std::string(stateName));
    return playback;
}

void AnimationFSMMono::SkipCurrentState() {
    // Stop clears the current name, so it is saved first. Listeners hear two changes: from "Show"
    // to nothing, then from nothing to "Show".
    const std::string skipped = m_currentState;
    Stop();
    const auto clip = TryGetClipForState(skipped);
    if (!clip) return;
    Animator().Sample(clip, clip->Length());
    SetCurrentState(skipped);
}

void AnimationFSMMono::SkipToStateEnd(std::string_view stateName) {
    GoToState(stateName);
    SkipCurrentState();
}

void AnimationFSMMono::Stop() {
    Animator().Stop();
    SetCurrentState({});
}

bool AnimationFSMMono::IsPlaying() const { return Animator().IsPlaying(); }

bool AnimationFSMMono::IsPlayingToEnd() const {
    const auto clip = TryGetClipForState(m_currentState);
    // If something plays while no state is current, there is no clip to ask about looping, and the
    // answer is true.
    return IsPlaying() && !(clip && clip->IsLooping());
}

void AnimationFSMMono::SetCurrentState(std::string stateName) {
    // The field is changed before the listeners run, and they get copies, so a listener that
    // enters another state doesn't alter the names passed to the others.
    const std::string previous = std::exchange(m_currentState, std::move(stateName));
    StateChanged.Raise(previous, std::string(m_currentState));
}

}  // namespace presentation
