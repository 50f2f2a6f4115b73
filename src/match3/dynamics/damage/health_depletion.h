#pragma once

#include <vector>

#include "engine/data/operation.h"
#include "match3/core/basics/base.h"

namespace match3 {

class EntityDestructionLifecycleDelegate;
class HealthDepletionSpecification;
class IEntity;
struct SpawnEntitySpecification;

// What happens when an entity has no health left: it is destroyed or stays as a ruin, gives out others, and may let
// pieces slide past it.
class HealthLifecycleDepletionDelegate {
public:
    HealthLifecycleDepletionDelegate(IEntity& entity, const HealthDepletionSpecification& specification)
        : m_entity(entity), m_specification(specification) {}

    void Init();
    void OnDepleted();
    // Called on unlimited damage, for which the entity's end has an animation of its own. It skips other animations, whose calls
    // are given here and still made.
    void OnReceivedUnlimitedDamage(std::vector<engine::OperationCall> skippedAnimationEvents);

private:
    void CreateDestructionDelegate();
    void PlayDepletionAnimation();
    void FireSkippedAnimationEvents() const;
    void SpawnEntity(const SpawnEntitySpecification& specification) const;

    IEntity& m_entity;
    const HealthDepletionSpecification& m_specification;
    bool m_receivedUnlimitedDamage = false;
    std::vector<engine::OperationCall> m_skippedAnimationEvents;
    Maybe<EntityDestructionLifecycleDelegate> m_healthDepletedDelegate;
};

}  // namespace match3
