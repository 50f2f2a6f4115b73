#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "match3/core/basics/containers.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class EntityData;
class IEntityLifecycleModule;
class MatchLife;
struct EntityGroupSpecification;

// Names the linked group that an entity joins while it is on the board.
class IEntityGroupModule : public EntityUpdatingModuleBase {
public:
    // The level may put single entities into other groups than their type's.
    IEntityGroupModule(IEntity& entity, const EntityGroupSpecification& specification, const EntityData* entityData);

    int Id() const { return m_id; }
    const std::string& GroupType() const { return m_groupType; }

private:
    void OnAttached(IEntity& entity);
    void OnLifecycleWillEnd(IEntityLifecycleModule& lifecycle);

    const std::string& m_groupType;
    int m_id;
};
// Entities that share a fate, in the order in which they joined.
class ILinkedEntityGroup {
public:
    explicit ILinkedEntityGroup(int groupId) : m_groupId(groupId) {}

    int GroupId() const { return m_groupId; }
    const OneOrMore<IEntity*>& Entities() const { return m_entities; }
    void Update(Number) {}  // a group has nothing to do each frame
    void Add(IEntity& entity) { m_entities.Add(&entity); }
    void Remove(IEntity& entity) { m_entities.Remove(&entity); }

private:
    int m_groupId;
    OneOrMore<IEntity*> m_entities;
};
// All linked groups of the board. A group exists as long as it has members.
class ILinkedEntityGroupManager {
public:
    explicit ILinkedEntityGroupManager(MatchLife& match) : m_match(match) {}

    void Update(Number dt);
    void Add(IEntity& entity, std::string_view groupType, int groupId);
    void Remove(IEntity& entity, std::string_view groupType, int groupId);
    Maybe<ILinkedEntityGroup> TryGetGroup(std::string_view groupType, int groupId) const;
    // The group's members, divided by adjacency of their cells; this is worked out once.
    const OneOrMore<ILinkedEntityGroup*>& GetOrCreateSubGroups(ILinkedEntityGroup& group);

private:
    OneOrMore<ILinkedEntityGroup*> CreateSubGroups(const ILinkedEntityGroup& group) const;

    MatchLife& m_match;
    engine::OrderedMap<std::string, std::vector<ILinkedEntityGroup*>> m_groups;
    engine::OrderedMap<const ILinkedEntityGroup*, OneOrMore<ILinkedEntityGroup*>> m_subGroups;
};
// The group that an entity on the board belongs to.
Maybe<ILinkedEntityGroup> GroupOf(const IEntity& entity);

}  // namespace match3
