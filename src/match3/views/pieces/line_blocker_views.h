#pragma once

#include <string>

#include "engine/animation/clip_player.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

// The picture of a line that grows over the board. A component of the line's view; its module finds it.
class IGrowingLineBlocker {
public:
    virtual ~IGrowingLineBlocker() = default;
    virtual void SetGrowingAnimationProgress(Number progress) = 0;
    // Plays the line's clip on from the current progress to the target.
    virtual void GrowToTargetProgress(Number currentProgress, Number targetProgress) = 0;
    virtual void PlayCompletionAnimationToProgress(Number targetProgress, int completedHeight) = 0;
    // Plays the animations on; false when that of the line's completion has ended.
    virtual bool TryUpdateAnimations(Number dt) = 0;
};

class GrowingLineBlockerViewMono : public engine::Component, public IGrowingLineBlocker {
public:
    void SetGrowingAnimationProgress(Number progress) override;
    void GrowToTargetProgress(Number currentProgress, Number targetProgress) override;
    void PlayCompletionAnimationToProgress(Number targetProgress, int completedHeight) override;
    bool TryUpdateAnimations(Number dt) override;

    void Describe(engine::Fields& f) override;

private:
    enum class Completion { None, Waiting, Playing };

    engine::Ref<engine::ClipPlayer> m_growingAnimation;
    std::string m_growingAnimationName;
    std::string m_growingRemovalAnimationName;     // a clip's name without the line's height at its end
    std::string m_growingCollectionAnimationName;  // a clip's name without the line's height at its end
    engine::Ref<engine::ClipPlayer> m_completionAnimation;
    std::string m_completionAnimationName;
    float m_completionAnimationStartDelay = 0;  // seconds

    engine::Ref<engine::ClipPlayback> m_growingAnimationState;
    engine::Ref<engine::ClipPlayback> m_completionAnimationState;
    Number m_growingTargetProgress = 0;
    Number m_completionTargetProgress = 0;
    Completion m_completion = Completion::None;
    Number m_elapsedCompletionAnimationStartDelay = 0;
    int m_completionHeight = 0;
};

// The picture of a line that changes between growing and shrinking with its health.
class IVaryingLineBlocker {
public:
    virtual ~IVaryingLineBlocker() = default;
    virtual void SetAnimationProgress(Number progress, bool isGrowing, Direction direction, int health) = 0;
    // Plays the line's clip on from the current progress to the target.
    virtual void SetTargetProgress(Number currentProgress, Number targetProgress, bool isGrowing, Direction direction, int health) = 0;
    // Plays the animation on; false when it has come to its end.
    virtual bool TryUpdateAnimations(Number dt) = 0;
};

class VaryingLineBlockerViewMono : public engine::Component, public IVaryingLineBlocker {
public:
    void SetAnimationProgress(Number progress, bool isGrowing, Direction direction, int health) override;
    void SetTargetProgress(Number currentProgress, Number targetProgress, bool isGrowing, Direction direction, int health) override;
    bool TryUpdateAnimations(Number dt) override;

    void Describe(engine::Fields& f) override;

private:
    void Play(bool isGrowing, Direction direction, int health, Number progress, float speed);

    engine::Ref<engine::ClipPlayer> m_animation;
    std::string m_growingAnimationName;  // health and direction follow: "Grow" + "3" + "Right"
    std::string m_shrinkingAnimationName;

    engine::Ref<engine::ClipPlayback> m_animationState;
    Number m_targetProgress = 0;
    bool m_completeIfStateNull = false;
};

}  // namespace match3
