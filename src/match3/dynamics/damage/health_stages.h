#pragma once

#include <vector>

#include "engine/data/operation.h"
#include "match3/core/basics/numbers.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class EntityViewAnimation;
class HealthStagedAnimationSpecification;
class IEntity;
class IEntityHealth;

// Shows the points that are left as stages of the entity's picture: the change to a stage, then its idle animation. The
// view knows them by name, "HealthStage2" and "HealthStage2Idle".
class HealthStagedAnimationViewDelegate {
public:
    HealthStagedAnimationViewDelegate(IEntity& entity, const IEntityHealth& health, const HealthStagedAnimationSpecification& specification)
        : m_entity(entity), m_health(health), m_specification(specification) {}

    // Finds the view. Without one that plays animations nothing is ever shown.
    void Init();
    void OnChanged();
    // Goes on with showing the change; true while there is more to show.
    bool TryUpdateAnimation(Number dt);

    // The calls in those of the entity's animations that unlimited damage would skip if it came now.
    std::vector<engine::OperationCall> GetAnimationEvents() const;

private:
    EntityViewAnimation Change() const;
    EntityViewAnimation Idle() const;
    EntityViewAnimationInstance& PlaySequence(const std::vector<EntityViewAnimation>& animations) const;

    IEntity& m_entity;
    const IEntityHealth& m_health;
    const HealthStagedAnimationSpecification& m_specification;
    // Plays the change and then the idle animation, unless that has a driver of its own.
    Maybe<EVDAnimation> m_healthAnimationViewDriver;
    Maybe<EVDAnimation> m_idleAnimationViewDriver;
};

}  // namespace match3
