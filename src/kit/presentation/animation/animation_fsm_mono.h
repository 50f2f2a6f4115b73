#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/animation/animator.h"

namespace engine {
class Clip;
class ClipPlayback;
class ClipPlayer;
}  // namespace engine

namespace presentation {

// Gives the clips of an object names that the game understands: a popup is sent to "Show" and "Hide". The current state is
// the one entered last, whether it still plays or not. Unknown names change nothing.
class AnimationFSMMono : public engine::Component, public IAnimator {
public:
    // Plays the state's clip in place of what plays. An object that is switched off takes the clip's last pose at once.
    void GoToState(std::string_view stateName);
    // Plays the state's clip beside what plays, at a speed of its own and from a share of its length; speed 0 holds it there.
    engine::Maybe<engine::ClipPlayback> TryGoToState(std::string_view stateName, float speedOverride = 1, float normalisedStartTime = 0);
    // Stops everything and shows the last pose of the current state.
    void SkipCurrentState();
    // Goes to this state if it can, and shows the last pose of whatever state is current then.
    void SkipToStateEnd(std::string_view stateName);
    // Stops the animation; no state is current any more.
    void Stop();

    // Whether a clip plays: true from the call that starts it.
    bool IsPlaying() const override;
    // Whether a clip plays that ends by itself. Nobody should wait for a loop.
    bool IsPlayingToEnd() const;
    const std::string& GetCurrentState() const { return m_currentState; }

    std::shared_ptr<engine::Clip> TryGetClipForState(std::string_view stateName) const;
    // The length of a state's clip in seconds; 0 for an unknown state.
    float TryGetDurationOfState(std::string_view stateName) const;

    // Raised with the last state and the new one, also when they are the same.
    engine::Listeners<const std::string&, const std::string&> StateChanged;

    void Describe(engine::Fields& f) override;

private:
    engine::ClipPlayer& Animator() const;
    void SetCurrentState(std::string stateName);

    mutable engine::Ref<engine::ClipPlayer> m_animator;  // the own object's one when the template names none
    engine::OrderedMap<std::string, std::shared_ptr<engine::Clip>> m_states;
    std::string m_currentState;
};

}  // namespace presentation
