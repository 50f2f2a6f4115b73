/*
 * Collects settings through chained setters and plays them in PlayAsync, which waits frame by
 * frame, reports progress and completion, and then clears the settings. They must therefore be set
 * again before each play. A reset during the wait also ends it.
 */
#include "kit/presentation/animation/animation_handler.h"

#include "engine/animation/clip_player.h"
#include "engine/base/main_loop.h"

namespace presentation {

AnimationHandler::AnimationHandler(engine::ClipPlayer& animation) : m_animation(animation) {}

bool AnimationHandler::HasAnimationState(std::string_view name) const { return static_cast<bool>(m_animation->FindClip(name)); }

AnimationHandler& AnimationHandler::SetAnimationState(std::string name) {
    // An unknown name becomes an empty state. PlayAsync then plays nothing and goes straight to
    // progress 1 and completion.
    m_settings.state = HasAnimationState(name) ? std::move(name) : std::string();
    return *this;
}

AnimationHandler& AnimationHandler::SetDurationRatio(float ratio) {
    m_settings.durationRatio = ratio;
    return *this;
}

AnimationHandler& AnimationHandler::SetBlendTime(float seconds) {
    m_settings.blendTime = seconds;
    return *this;
}

AnimationHandler& AnimationHandler::SetUpdateCallback(OnAnimationUpdate callback) {
    m_settings.update = std::move(callback);
    return *this;
}

AnimationHandler& AnimationHandler::SetCompleteCallback(OnAnimationComplete callback) {
    m_settings.complete = std::move(callback);
    return *this;
}

void AnimationHandler::Start() {
    if (m_settings.blendTime > 0) {
        constexpr float k_blendedWeight = 0.5f;
        m_animation->CrossFade(m_settings.state, m_settings.blendTime, k_blendedWeight);
    } else {
        m_animation->Play(m_settings.state);
    }
    const float ratio = m_settings.durationRatio;
    // Speed is the inverse of the ratio: 2 gives 0.5, 0.5 gives 2. Ratio 0 is handled apart to
    // avoid dividing by zero.
    if (const auto playback = m_animation->Playback(m_settings.state)) playback->speed = ratio == 0 ? 0 : 1 / ratio;
}

void AnimationHandler::ReportProgress(float progress) const {
    // Calls a copy, since the callback may abort and so clear the stored function while it runs.
    if (const OnAnimationUpdate update = m_settings.update) update(progress);
}

engine::Task<> AnimationHandler::PlayAsync() {
    m_settings.isPlaying = true;
    if (!m_settings.state.empty()) {
        Start();
        // Abort clears isPlaying and the callbacks, so the loop ends at its next check and the
        // final reports reach nobody. The player is tested again each frame because it may vanish
        // during the wait.
        while (m_settings.isPlaying && m_animation && m_animation->IsPlaying()) {
            if (const auto playback = m_animation->Playback(m_settings.state)) ReportProgress(playback->NormalisedTime());
            co_await engine::NextFrame();
        }
    }
    ReportProgress(1);
    if (const OnAnimationComplete complete = m_settings.complete) complete();
    Reset();
}

}  // namespace presentation
