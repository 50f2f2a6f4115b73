/*
 * Small helpers that wait for animations, add up clip lengths, deliver clip events by hand and
 * draw random animation names. Both waits are coroutines that look again once a frame, and they
 * also end when the object they watch is gone. Event delivery remembers nothing between calls: the
 * caller keeps the index that TriggerAnimationEvents returns and passes it in again with the next
 * time.
 */
#include "kit/presentation/animation/animation_utils.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/data/members.h"
#include "engine/scene/scene_object.h"

namespace presentation {

void AnimationUtils::SkipCurrentClip(engine::ClipPlayer& animation) {
    if (const auto clip = animation.DefaultClip()) animation.Sample(clip, clip->Length());
}

// The name is taken by value because the coroutine still needs it in later frames, when the
// caller's string may be gone. The animation must exist when the routine starts.
engine::Routine AnimationUtils::PlayAndWaitOnAnimation(engine::Ref<AnimationFSMMono> animation, std::string animationName) {
    animation->GoToState(animationName);
    while (animation && animation->IsPlaying()) co_yield engine::k_nextFrame;
}

engine::Routine AnimationUtils::WaitOnAnimatorState(engine::Ref<engine::Animator> animator, std::string state) {
    while (animator && animator->CurrentState() == state) co_yield engine::k_nextFrame;
}

float AnimationUtils::GetTotalDurationOfClips(const engine::Animator& animator, const engine::List<std::string>& clipNames) {
    // A set, since several states may share one clip. A clip of 2 seconds that is used by three
    // states and listed twice adds 4 seconds, not 12.
    engine::OrderedSet<const engine::Clip*> clips;
    for (const auto& state : animator.Controller().States()) clips.Add(state.clip.get());
    float seconds = 0;
    for (const engine::Clip* clip : clips) {
        seconds += clip->Length() * static_cast<float>(std::count(clipNames.begin(), clipNames.end(), clip->Name()));
    }
    return seconds;
}

std::size_t AnimationEventUtils::TriggerAnimationEvents(const engine::Clip& clip, const engine::SceneObject& source, float time,
                                                        std::size_t startIndex) {
    std::size_t next = startIndex;
    for (std::size_t i = startIndex; i < clip.Events().size(); ++i) {
        const engine::OperationCall& event = clip.Events()[i];
        // With events at 0.2, 0.5 and 0.9 and a time of 0.6, the first two are made and 2 is
        // returned. A call that no component takes doesn't move the index itself, but a later one
        // that succeeds moves it past both.
        if (time >= event.time && TryTriggerAnimationEvent(event, source)) next = i + 1;
    }
    return next;
}

bool AnimationEventUtils::TryTriggerAnimationEvent(const engine::OperationCall& event, const engine::SceneObject& source) {
    for (const auto& component : source.Components()) {
        if (engine::RunOperation(*component, event)) return true;
    }
    return false;
}

RandomAnimation::RandomAnimation(engine::List<std::string> ids, engine::Random& random) : m_animIDs(std::move(ids)), m_random(random) {}

// The list must hold at least one name. The reference points into the list, so it is valid only as
// long as this object.
const std::string& RandomAnimation::GetID() const { return m_animIDs[static_cast<std::size_t>(m_random.Int(m_animIDs.Count()))]; }

}  // namespace presentation
