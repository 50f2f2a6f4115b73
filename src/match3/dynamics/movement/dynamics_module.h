#pragma once

#include "match3/core/entities/entity_module.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

class IEntityFlow;
class IEntitySpeed;

// What an entity is to the others on the board: a falling piece, a projectile, a blocker, a mere probe. Each side is
// absent where the kind has none.
class IEntityDynamicsModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual Maybe<IEntitySupport> Support() = 0;
    virtual Maybe<IEntitySupportable> Supportable() = 0;
    virtual Maybe<IEntityCascadable> Cascadable() = 0;
    virtual Maybe<IEntitySpeed> Speed() = 0;
    virtual Maybe<IEntityFlow> Flow() = 0;
    virtual GridLocationCascadePolicyEnum CascadePolicy() const = 0;

    virtual void EstablishSupport() = 0;
    virtual void RemoveSupport() = 0;
};

// A blocker that can change its mind about cascades.
class IEntityDynamicsModuleDynamicCascadePolicy {
public:
    virtual ~IEntityDynamicsModuleDynamicCascadePolicy() = default;
    virtual void SetCascadePolicy(GridLocationCascadePolicyEnum policy) = 0;
};

}  // namespace match3
