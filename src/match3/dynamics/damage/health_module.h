#pragma once

#include <memory>
#include <vector>

#include "match3/dynamics/damage/health.h"

namespace match3 {

class EntityData;
class HealthLifecycleDepletionDelegate;
class HealthSpecification;
class HealthStagedAnimationViewDelegate;
struct HealthModuleSpecification;

// A store of points that shows what is left and ends its entity when it is empty. One with a parent is refilled instead,
// as long as the parent has a point to give; what the hit has too much then rolls over, or is lost.
class EntityDelegateComposedHealth : public IEntityHealth {
public:
    // The settings must live as long as the match.
    EntityDelegateComposedHealth(IEntity& entity, const HealthSpecification& specification, int initial);

    int Maximum() const override;
    int Remaining() const override { return m_remaining; }

    // Call it when the entity has its other modules.
    void Init();
    // Changes the points; false for a hit on an empty store.
    bool TryModifyHealth(int amount);
    void HandleUnlimitedDamage();
    void ResetToMaximum();
    // Goes on with showing the change; true while there is more to show.
    bool TryUpdateAnimation(Number dt);

private:
    void ShowChange();

    const HealthSpecification& m_specification;
    int m_remaining;
    Maybe<EntityDelegateComposedHealth> m_parent;
    Maybe<HealthStagedAnimationViewDelegate> m_viewDelegate;
    Maybe<HealthLifecycleDepletionDelegate> m_depletionDelegate;
};

class EntityHealthModule : public IEntityHealthModule {
public:
    // The level's data may say how much health this one has.
    EntityHealthModule(IEntity& entity, const HealthModuleSpecification& specification, const EntityData* entityData);

    void Initialise() override;
    void Update() override;

    std::vector<int> GetRemainingHealths() const override;
    bool TryModifyHealth(int amount) override;
    void HandleUnlimitedDamage() override;
    void ResetToMaximum() override;

private:
    std::vector<EntityDelegateComposedHealth*> m_healths;
};

}  // namespace match3
