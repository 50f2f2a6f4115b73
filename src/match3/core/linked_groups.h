#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "match3/core/containers.h"
#include "match3/core/entity_module.h"

namespace match3 {

// Names the linked group that an entity joins while it is on the board.
class IEntityGroupModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual int Id() const = 0;
    virtual const std::string& GroupType() const = 0;
};

// Entities that share a fate, in the order in which they joined.
class ILinkedEntityGroup {
public:
    virtual ~ILinkedEntityGroup() = default;
    virtual int GroupId() const = 0;
    virtual const OneOrMore<IEntity*>& Entities() const = 0;
    virtual void Update(Number dt) = 0;
    virtual void Add(IEntity& entity) = 0;
    virtual void Remove(IEntity& entity) = 0;
};

class ILinkedEntityGroupManager {
public:
    virtual ~ILinkedEntityGroupManager() = default;
    virtual void Update(Number dt) = 0;
    virtual void Add(IEntity& entity, std::string_view groupType, int groupId) = 0;
    virtual void Remove(IEntity& entity, std::string_view groupType, int groupId) = 0;
    virtual Maybe<ILinkedEntityGroup> TryGetGroup(std::string_view groupType, int groupId) const = 0;
    // The group's members by adjacency of their cells, worked out once.
    virtual const OneOrMore<ILinkedEntityGroup*>& GetOrCreateSubGroups(ILinkedEntityGroup& group) = 0;
};

}  // namespace match3
