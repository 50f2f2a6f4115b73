#pragma once

#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/entity_flow.h"
#include "match3/dynamics/movement/entity_support.h"

namespace match3 {

// Base of the modules that move entities or keep them in place: it finds support when its entity joins the board, and lets go of everything
// when it leaves.
class EntityDynamicsModuleBase : public IEntityDynamicsModule {
public:
    using IEntityDynamicsModule::IEntityDynamicsModule;

    Maybe<IEntitySupport> Support() override { return {}; }
    Maybe<IEntitySupportable> Supportable() override { return {}; }
    Maybe<IEntityCascadable> Cascadable() override { return {}; }
    Maybe<IEntitySpeed> Speed() override { return {}; }
    Maybe<IEntityFlow> Flow() override { return {}; }

    void OnAttachedToGrid() override;
    void OnDetachedFromGrid() override;
    void OnDisassociatedFromGrid() override { ClearEntityRelationships(); }
    void ClearEntityRelationships() override;
    void EstablishSupport() override;
    void RemoveSupport() override;
};

// A projectile: it accelerates in one direction and passes through everything.
class EntityLinearDynamicsModule : public EntityDynamicsModuleBase {
public:
    EntityLinearDynamicsModule(IEntity& entity, std::shared_ptr<const EntitySpeedSettings> speedSettings, Direction direction)
        : EntityDynamicsModuleBase(entity), m_speed(std::move(speedSettings)), m_flow(entity, direction) {}

    Maybe<IEntitySpeed> Speed() override { return m_speed; }
    Maybe<IEntityFlow> Flow() override { return m_flow; }
    GridLocationCascadePolicyEnum CascadePolicy() const override { return GridLocationCascadePolicyEnum::NoPolicy; }
    void Update() override;

private:
    IEntitySpeed m_speed;
    EntityRocketDynamicsFlow m_flow;
};

// Notices whether something lies under it, whenever its support is established.
class EntitySensorDynamicsModule : public EntityDynamicsModuleBase {
public:
    explicit EntitySensorDynamicsModule(IEntity& entity) : EntityDynamicsModuleBase(entity), m_supportable(entity) {}

    Maybe<IEntitySupportable> Supportable() override { return m_supportable; }
    GridLocationCascadePolicyEnum CascadePolicy() const override { return GridLocationCascadePolicyEnum::DenyCascades; }

private:
    EntityDynamicsSupportable m_supportable;
};

// A blocker: it stays where it is, holds pieces up and decides whether others may slide in below it.
class EntityStaticDynamicsModule : public EntityDynamicsModuleBase, public IEntityDynamicsModuleDynamicCascadePolicy {
public:
    EntityStaticDynamicsModule(IEntity& entity, GridLocationCascadePolicyEnum cascadePolicy)
        : EntityDynamicsModuleBase(entity), m_support(entity), m_dynamicCascadePolicy(cascadePolicy) {}

    Maybe<IEntitySupport> Support() override { return m_support; }
    GridLocationCascadePolicyEnum CascadePolicy() const override { return m_dynamicCascadePolicy; }
    void SetCascadePolicy(GridLocationCascadePolicyEnum policy) override;

private:
    EntityDynamicsSupport m_support;
    GridLocationCascadePolicyEnum m_dynamicCascadePolicy;
};

}  // namespace match3
