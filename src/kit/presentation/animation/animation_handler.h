#pragma once

#include <functional>
#include <string_view>

#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"

namespace engine {
class ClipPlayer;
}

namespace presentation {

// Plays one clip of an object as an operation to wait for: slower or faster, blended in, with word of its progress. It can
// play again and again; after each time its settings are as at first.
class AnimationHandler : public engine::Living {
public:
    using OnAnimationUpdate = std::function<void(float timeProgress)>;
    using OnAnimationComplete = std::function<void()>;

    explicit AnimationHandler(engine::ClipPlayer& animation);

    bool HasAnimationState(std::string_view name) const;

    AnimationHandler& SetAnimationState(std::string name);
    // Makes the clip slower or faster: 2 makes it take twice as long, 0 holds it.
    AnimationHandler& SetDurationRatio(float ratio);
    AnimationHandler& SetBlendTime(float seconds);
    // Called each frame with the progress from 0 to 1; the last call is exactly 1.
    AnimationHandler& SetUpdateCallback(OnAnimationUpdate callback);
    AnimationHandler& SetCompleteCallback(OnAnimationComplete callback);

    engine::Task<> PlayAsync();
    // Forgets the callbacks; the clip plays on.
    void Abort() { Reset(); }
    void Reset() { m_settings = {}; }

private:
    struct Settings {
        std::string state;
        OnAnimationUpdate update;
        OnAnimationComplete complete;
        float durationRatio = 1;
        float blendTime = 0;
        bool isPlaying = false;
    };

    void Start();
    void ReportProgress(float progress) const;

    engine::Ref<engine::ClipPlayer> m_animation;
    Settings m_settings;
};

}  // namespace presentation
