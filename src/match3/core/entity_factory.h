#pragma once

#include <string>
#include <string_view>

#include "match3/core/entity.h"

namespace match3 {

class EntityBehaviourRegistry;
class EntityData;
class EntitySpecification;
class IDistributionSetController;

// Makes every entity of a match.
class IEntityFactory {
public:
    virtual ~IEntityFactory() = default;

    // Complete but not on a grid yet; none for an unknown type. The level's data and colour sets are absent for
    // entities made during play.
    virtual Maybe<IEntity> TryCreateEntity(std::string_view entityType, const EntityData* entityData,
                                           Maybe<IDistributionSetController> gridDistributionSet,
                                           Maybe<IDistributionSetController> spawnerDistributionSet) = 0;
    Maybe<IEntity> TryCreateEntity(std::string_view entityType) { return TryCreateEntity(entityType, nullptr, nullptr, nullptr); }

    virtual const EntitySpecification* TryGetEntitySpecification(std::string_view entityType) const = 0;
    virtual match3::EntityBehaviourRegistry& EntityBehaviourRegistry() = 0;

    // For every entity; children come before their parent.
    Listeners<const EntitySpecification&, IEntity&> EntityCreatedEvent;
};

}  // namespace match3
