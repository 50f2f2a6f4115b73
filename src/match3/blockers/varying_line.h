#pragma once

#include "match3/blockers/growing_line.h"

namespace match3 {

class IVaryingLineBlocker;

// A line that grows as often as it has health, then turns round and loses its oldest cell with each hit, until it is
// gone. Two marks stand at its ends.
class VaryingLineBlockerBehaviourModule : public GrowingEntityBehaviourModule {
public:
    VaryingLineBlockerBehaviourModule(IEntity& entity, const VaryingLineBlockerBehaviourExtraProxySO& settings,
                                      const EntityData* entityData);

    int CurrentHealth() const { return m_currentHealth; }  // hits that it still takes when it shrinks
    int InitialHealth() const { return m_initialHealth; }
    bool Growing() const { return m_growing; }

    void Initialise() override;
    void OnVisualProgressUpdateCompleted() override;
    // Turns the line round when it has grown enough.
    void FinishGrowing() override;
    // Plays the end of a line that has shrunk to nothing.
    void PlayRemovalAnimation();
    void RemoveEntities();

protected:
    void UpdateLineLength(const std::vector<IEntityHealth*>& healths) override;
    void RebuildEntityUnits(int width, int height) override;
    bool IsToGrow() const override { return m_growing && GrowingEntityBehaviourModule::IsToGrow(); }

private:
    void PositionEndIndicator(int length);
    void RemoveOldestSegment();
    void RemoveIndicator(Maybe<IEntity> indicator, const EVDAnimationSpecification& specification);

    const VaryingLineBlockerBehaviourExtraProxySO& m_extraProxy;
    bool m_growing = true;
    int m_currentHealth = 0;
    Direction m_currentDirection;
    Maybe<IEntity> m_entryIndicatorChild;
    Maybe<IEntity> m_endIndicatorChild;
};

class VaryingLineBlockerLineBehaviourModule : public GrowingEntityLineBehaviourModule {
public:
    using GrowingEntityLineBehaviourModule::GrowingEntityLineBehaviourModule;

    void Update() override;

protected:
    void SetupAnimation(IEntity& entity) override;
    void SetupShorteningAnimation(const EVDAnimationSpecification& specification, IEntity& entity, const Pairings& pairings) override;
    void SetShorteningLength(int length) override;
    void UpdateShorteningLength(int newLength, NumberVector2 position) override;
    void CreatePlaceholder(int length, NumberVector2 position) override;
    void TransitionToRemovalAnimation() override;
    void FinishGrowing() override;

private:
    Number TargetFor(int length) const;
    void ShowTarget(int health);

    Maybe<VaryingLineBlockerBehaviourModule> m_parentBehaviourModule;
    engine::Ref<IVaryingLineBlocker> m_varyingLineBlockerViewMono;
    Maybe<EVDAnimation> m_idleAnimationViewDriver;
    int m_health = 0;
    bool m_isRemoving = false;
};

}  // namespace match3
