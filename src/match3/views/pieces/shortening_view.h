#pragma once

#include "match3/blockers/line_blocker_settings.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class EVDAnimation;

// The picture of a line: a child of it that plays one clip from the longest line to none, and stops where the line is
// now. Cells that the line has left stay occupied until the picture has left them too.
class ShorteningViewBehaviourModule : public EntityBehaviourModule {
public:
    explicit ShorteningViewBehaviourModule(IEntity& entity);

    void Update() override;

protected:
    using Pairings = std::vector<LineDirectionAnimationPairing>;

    // Follows the line that the entity is a part of; does nothing for an entity without one. Call it when the entity is on the
    // board.
    void SetupFromParentModule(IEntity& entity);
    virtual void SetupShorteningAnimation(const EVDAnimationSpecification& specification, IEntity& entity, const Pairings& pairings);

    // Called by the line with its first length, then with each new one and where it has changed.
    virtual void SetShorteningLength(int length);
    virtual void UpdateShorteningLength(int newLength, NumberVector2 position);
    void SendUpdateLengthMessages(const std::vector<std::string>& messages) const;

    // Arranges for the line's removal animation: with true it plays at once, otherwise when the line's length next changes. Called
    // with false in each update in which the clip rests where the line counts as gone.
    virtual void OnTransitionToRemovalAnim(bool) {}
    // Called when the clip has reached a new length.
    virtual void OnFinishedAnimatingShortening() {}

    // Holds a cell until the clip has come to its present target.
    virtual void CreatePlaceholder(int length, NumberVector2 position);
    virtual void OnEntityDestroyed(IEntity& entity);

    // The clip's progress; without a picture it stays at 0.
    bool HasAnimation() const { return static_cast<bool>(m_animationViewDriver); }
    EntityViewAnimationInstance& Animation() const;
    Number Progress() const;
    void SetProgress(Number progress);
    void PlayInstead(EntityViewAnimation animation);
    void ReportActivity();
    Number AsProgress(int cells) const;

    Direction m_direction = Direction::Up;
    LineDirectionAnimationPairing m_shorteningAnimationPairing;
    std::string m_placeholderEntityType;
    int m_maxLength = 1;
    int m_initialLineLength = 0;
    Number m_targetAnimationProgress = 0;
    Number m_completedAnimationProgress = 0;  // from this progress of the clip on, the line counts as gone
    Number m_removalAnimationProgress = 0;    // when the clip's target lies here or beyond, the line's removal follows at once
    Number m_highestSeenPlaceholderValue = 0;

private:
    struct PlaceholderEntity {
        IEntity& entity;
        Number progress;  // the clip's progress at which the picture has left the placeholder's cell
    };

    void PassPlaceholders();

    Maybe<EVDAnimation> m_animationViewDriver;
    std::vector<PlaceholderEntity> m_placeholderEntities;  // in the order in which they were made; ended ones stay in the list
};

}  // namespace match3
