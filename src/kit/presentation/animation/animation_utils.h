#pragma once

#include "engine/animation/clip_player.h"
#include "engine/base/list.h"
#include "engine/base/routine.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace engine {
class Animator;
class Random;
class SceneObject;
}  // namespace engine

namespace presentation {

class AnimationUtils {
public:
    // Shows the last pose of the player's default clip; what plays goes on.
    static void SkipCurrentClip(engine::ClipPlayer& animation);
    // Plays an animation and ends when that has; for an unknown name it waits for whatever plays.
    static engine::Routine PlayAndWaitOnAnimation(engine::Ref<AnimationFSMMono> animation, std::string animationName);

    // Ends in the first frame in which the animator is in another state.
    static engine::Routine WaitOnAnimatorState(engine::Ref<engine::Animator> animator, std::string state);
    // The length of all these clips in seconds; a name that is listed twice counts twice.
    static float GetTotalDurationOfClips(const engine::Animator& animator, const engine::List<std::string>& clipNames);
};

// Delivers a clip's events by hand, for clips that are driven by progress instead of time.
class AnimationEventUtils {
public:
    // Makes the calls from `startIndex` on whose time has come, on the components of the object. Returns the place after the
    // last one made.
    static std::size_t TriggerAnimationEvents(const engine::Clip& clip, const engine::SceneObject& source, float time,
                                              std::size_t startIndex = 0);
    // Makes the call on the first component that has an operation of that name; false when none has.
    static bool TryTriggerAnimationEvent(const engine::OperationCall& event, const engine::SceneObject& source);
};

// Answers one of several animation names, drawn anew each time.
class RandomAnimation {
public:
    RandomAnimation(engine::List<std::string> ids, engine::Random& random);
    const std::string& GetID() const;

private:
    const engine::List<std::string> m_animIDs;
    engine::Random& m_random;
};

}  // namespace presentation
