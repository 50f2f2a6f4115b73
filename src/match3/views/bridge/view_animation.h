#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"

namespace engine {
class Fields;
}

namespace match3 {

class EVDAnimation;
class MatchLife;

// An animation that a view can play: the name of its state there, and how long it takes.
class EntityViewAnimation {
public:
    EntityViewAnimation() = default;
    EntityViewAnimation(std::string name, float duration, bool loop) : m_name(std::move(name)), m_duration(duration), m_loop(loop) {}

    const std::string& Name() const { return m_name; }
    Number Duration() const { return m_duration; }  // seconds
    bool Loop() const { return m_loop; }

    Number ConvertSecondsToNormalisedProgress(Number seconds) const;
    // A time rate of 1 is the natural speed.
    Number ConvertTimeRateToNormalisedRate(Number timeRate) const { return m_duration > 0 ? timeRate / m_duration : 0; }
    Number ConvertNormalisedRateToTimeRate(Number rate) const { return rate * m_duration; }

    void Describe(engine::Fields& f);

private:
    std::string m_name;
    float m_duration = 0;
    bool m_loop = false;
};

// An animation being played. Its owner steps it; the view shows its progress, or plays by itself at its rate. A new one
// stands still until it is given a rate, and its first step shows the start.
class EntityViewAnimationInstance {
public:
    explicit EntityViewAnimationInstance(std::optional<EntityViewAnimation> animation);
    virtual ~EntityViewAnimationInstance() = default;

    // What is played; none when there is nothing to play.
    virtual const EntityViewAnimation* Animation() const { return m_animation ? &*m_animation : nullptr; }
    virtual void SetAnimation(std::optional<EntityViewAnimation> animation);
    // Plays another animation from its start, at its natural speed, as a new instance would.
    void Restart(EntityViewAnimation animation);

    Number Progress() const { return m_progress; }  // 0 to 1
    Number Rate() const { return m_rate; }          // progress a second
    bool Autoplay() const { return m_autoplay; }
    // Whether the animation has ended; one that loops never does.
    bool Complete() const;

    // Sets the progress. A view that plays the animation by itself goes there only with `forceAutoplayPosition`.
    void SetNormalisedProgress(Number progress, bool forceAutoplayPosition = false);
    // Whether the position has been forced since the last call. Only the animation's view calls this.
    bool TakeForcedPosition() { return std::exchange(m_isPositionForced, false); }
    void SetProgressInSeconds(Number seconds);
    void SetNormalisedRate(Number rate);
    void SetTimeRate(Number timeRate);
    void SetAutoplay(bool autoplay);
    virtual void Update(Number dt);

    // The driver that shows this animation; only drivers call this.
    void SetDriver(Maybe<EVDAnimation> driver);

    // Plays an animation at its natural speed; its view plays it, or else its owner steps it.
    static EntityViewAnimationInstance& Play(MatchLife& match, EntityViewAnimation animation, bool autoplay);

protected:
    void NotifyDriver();

private:
    std::optional<EntityViewAnimation> m_animation;
    Maybe<EVDAnimation> m_driver;
    Number m_progress = 0;
    Number m_rate = 0;
    bool m_autoplay = false;
    bool m_isFirstUpdate = true;
    bool m_isPositionForced = false;
};

// Plays several animations one after the other and stays with the last.
class EntityViewAnimationSequenceInstance : public EntityViewAnimationInstance {
public:
    explicit EntityViewAnimationSequenceInstance(const std::vector<EntityViewAnimation>& animations);

    const EntityViewAnimation* Animation() const override { return m_queue.empty() ? nullptr : &m_queue.front(); }
    void SetAnimation(std::optional<EntityViewAnimation> animation) override;
    void EnqueueAnimations(const std::vector<EntityViewAnimation>& animations);
    void SetSequence(const std::vector<EntityViewAnimation>& animations);
    void Update(Number dt) override;

    Listeners<const EntityViewAnimation&> OnAnimationCompletedEvent;

private:
    std::deque<EntityViewAnimation> m_queue;
};

}  // namespace match3
