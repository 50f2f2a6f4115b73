/*
 * Steps the progress of an animation from 0 to 1 and tells the driver that shows it when something
 * visible has changed. Time is converted by the animation's duration, so rates are stored as
 * progress a second and must be set anew when the animation changes. The sequence variant keeps
 * its animations in a queue whose front is the current one; the base class reaches it through the
 * virtual Animation().
 */
#include "match3/views/bridge/view_animation.h"

#include "engine/data/fields.h"
#include "match3/core/basics/match_life.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

namespace {

// Rounds down, so it also works backwards: 2.25 becomes 0.25 and -0.25 becomes 0.75. A whole
// number becomes 0, so a looping animation doesn't rest at 1.
Number Wrap(Number progress) { return progress - std::floor(progress); }

}  // namespace

// For a duration of 2, 3 seconds give 0.5 when looping and 1 otherwise. Without a positive
// duration the result is 0, which avoids the division.
Number EntityViewAnimation::ConvertSecondsToNormalisedProgress(Number seconds) const {
    if (!(m_duration > 0)) return 0;
    const Number progress = seconds / m_duration;
    return Clamp(m_loop ? Wrap(progress) : progress, 0, 1);
}

void EntityViewAnimation::Describe(engine::Fields& f) { f("Name", m_name)("Duration", m_duration)("Loop", m_loop); }

EntityViewAnimationInstance::EntityViewAnimationInstance(std::optional<EntityViewAnimation> animation)
    : m_animation(std::move(animation)) {}

void EntityViewAnimationInstance::SetAnimation(std::optional<EntityViewAnimation> animation) {
    m_animation = std::move(animation);
    NotifyDriver();
}

void EntityViewAnimationInstance::Restart(EntityViewAnimation animation) {
    m_progress = 0;
    m_isFirstUpdate = true;
    // Must come before SetTimeRate, which divides by the duration of the current animation.
    SetAnimation(std::move(animation));
    SetTimeRate(1);
}

bool EntityViewAnimationInstance::Complete() const {
    const EntityViewAnimation* const animation = Animation();
    return !(animation && animation->Loop()) && m_progress >= 1;
}

// In autoplay the view moves by itself, so the driver hears of a new position only when it is
// forced. The forced mark stays until TakeForcedPosition fetches it, even if unforced changes
// follow. The range isn't checked here; Update clamps before it calls.
void EntityViewAnimationInstance::SetNormalisedProgress(Number progress, bool forceAutoplayPosition) {
    if (progress == m_progress && !forceAutoplayPosition) return;
    m_progress = progress;
    m_isPositionForced |= forceAutoplayPosition;
    if (!m_autoplay || forceAutoplayPosition) NotifyDriver();
    // A start set ahead of the first step is kept: Update then goes on from it instead of showing
    // 0.
    if (progress > 0) m_isFirstUpdate = false;
}

void EntityViewAnimationInstance::SetProgressInSeconds(Number seconds) {
    if (Animation()) SetNormalisedProgress(Animation()->ConvertSecondsToNormalisedProgress(seconds));
}

void EntityViewAnimationInstance::SetNormalisedRate(Number rate) {
    if (rate == m_rate) return;
    m_rate = rate;
    NotifyDriver();
}

void EntityViewAnimationInstance::SetTimeRate(Number timeRate) {
    if (Animation()) SetNormalisedRate(Animation()->ConvertTimeRateToNormalisedRate(timeRate));
}

void EntityViewAnimationInstance::SetAutoplay(bool autoplay) {
    if (autoplay == m_autoplay) return;
    m_autoplay = autoplay;
    NotifyDriver();
}

void EntityViewAnimationInstance::Update(Number dt) {
    if (Animation() && m_rate != 0) {
        // The first step ignores dt, so that the start is seen. After that, a duration of 2 at
        // natural speed has a rate of 0.5, and a dt of 0.1 adds 0.05.
        const Number progress = m_isFirstUpdate ? 0 : m_progress + m_rate * dt;
        SetNormalisedProgress(Clamp(Animation()->Loop() ? Wrap(progress) : progress, 0, 1));
    }
    m_isFirstUpdate = false;
}

void EntityViewAnimationInstance::SetDriver(Maybe<EVDAnimation> driver) {
    m_driver = driver;
    NotifyDriver();
}

EntityViewAnimationInstance& EntityViewAnimationInstance::Play(MatchLife& match, EntityViewAnimation animation, bool autoplay) {
    auto& instance = match.New<EntityViewAnimationInstance>(std::move(animation));
    instance.SetTimeRate(1);
    instance.SetAutoplay(autoplay);
    return instance;
}

void EntityViewAnimationInstance::NotifyDriver() {
    if (m_driver) m_driver->OnValueChanged();
}

// The base gets no animation, as Animation() here reads the queue and the base's own field stays
// unused.
EntityViewAnimationSequenceInstance::EntityViewAnimationSequenceInstance(const std::vector<EntityViewAnimation>& animations)
    : EntityViewAnimationInstance(std::nullopt), m_queue(animations.begin(), animations.end()) {}

void EntityViewAnimationSequenceInstance::SetAnimation(std::optional<EntityViewAnimation> animation) {
    m_queue.clear();
    if (animation) m_queue.push_back(*std::move(animation));
    NotifyDriver();
}

void EntityViewAnimationSequenceInstance::EnqueueAnimations(const std::vector<EntityViewAnimation>& animations) {
    m_queue.insert(m_queue.end(), animations.begin(), animations.end());
}

void EntityViewAnimationSequenceInstance::SetSequence(const std::vector<EntityViewAnimation>& animations) {
    m_queue.clear();
    SetNormalisedProgress(0);
    EnqueueAnimations(animations);
    NotifyDriver();
}

void EntityViewAnimationSequenceInstance::Update(Number dt) {
    EntityViewAnimationInstance::Update(dt);
    // The last animation is never taken off, so the view stays with its end. If more are enqueued
    // later, the next Update moves on to them.
    if (m_queue.size() < 2 || !Complete()) return;
    OnAnimationCompletedEvent.Raise(m_queue.front());
    m_queue.pop_front();
    SetNormalisedProgress(0);
    // Needed in autoplay, where resetting the progress tells the driver nothing, and where an
    // equal rate wouldn't either.
    NotifyDriver();
    // The rate belongs to the old front: going from 0.5 to 2 seconds, it must drop from 2 to 0.5.
    SetTimeRate(1);
}

}  // namespace match3
