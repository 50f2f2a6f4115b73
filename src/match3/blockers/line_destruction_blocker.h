#pragma once

#include "match3/core/basics/containers.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class IGridLocation;
class ObjectiveColourEntityHandler;

class LineDestructionBlockerExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification idleAnimationSpecification;
    EVDAnimationSpecification objectiveProgressAnimationSpecification;  // played for each piece that arrives
    EVDAnimationSpecification objectiveCompletedAnimationSpecification;
    Direction direction = Direction::Up;  // for the people who make levels: the projectile's own type says where it flies
    std::string projectileEntityType;
    std::string placeholderEntityType;  // stands on each cell that the projectile has entered
    int projectileDamageAmount = -1;
    NumberVector2 gridBoundsOffset{};  // how far beyond the board the projectile flies on, in cells

    void Describe(engine::Fields& f) override;
};

// A blocker that wants pieces of a colour. When it has them all it shoots a projectile over the board, which hits every
// cell on its way.
class LineDestructionBlockerBehaviourModule : public EntityBehaviourModule, public IEntityDamageSource {
public:
    LineDestructionBlockerBehaviourModule(IEntity& entity, const LineDestructionBlockerExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_extraProxy(settings) {}

    IEntity& Entity() const override { return EntityUpdatingModuleBase::Entity(); }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;

private:
    void SetupObjective();
    NumberVector2 GetObjectiveClaimerLocation() const;
    void OnObjectiveEntityCollected(IEntity& entity);
    void OnObjectiveCompleted(bool completed);
    void UpdateAnimations();
    void CreateProjectileEntity();
    void OnProjectileReachedNewCoordinates(GridCoordinates cell);
    void ApplyDamageToLocation(IGridLocation& location);
    void CreatePlaceholderEntity(GridCoordinates cell);
    void DestroyPlaceholders();

    const LineDestructionBlockerExtraProxySO& m_extraProxy;
    engine::Ref<ObjectiveColourEntityHandler> m_handler;
    MatchColorEnum m_objectiveColour = MatchColorEnum::Wildcard;
    Maybe<EVDAnimation> m_animationViewDriver;
    Maybe<EVDAnimation> m_objectiveProgressAnimationViewDriver;
    bool m_isObjectiveComplete = false;
    Maybe<IEntity> m_projectileEntity;
    OneOrMore<IEntity*> m_placeholderEntities;
};

}  // namespace match3
