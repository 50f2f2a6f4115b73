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
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual int Id() const = 0;
    virtual const std::string& GroupType() const = 0;
};

class EntityGroupModule : public IEntityGroupModule {
public:
    // The level may put single entities into other groups than their type's.
    EntityGroupModule(IEntity& entity, const EntityGroupSpecification& specification, const EntityData* entityData);

    int Id() const override { return m_id; }
    const std::string& GroupType() const override { return m_groupType; }

private:
    void OnAttached(IEntity& entity);
    void OnLifecycleWillEnd(IEntityLifecycleModule& lifecycle);

    const std::string& m_groupType;
    int m_id;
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

class LinkedEntityGroup : public ILinkedEntityGroup {
public:
    explicit LinkedEntityGroup(int groupId) : m_groupId(groupId) {}

    int GroupId() const override { return m_groupId; }
    const OneOrMore<IEntity*>& Entities() const override { return m_entities; }
    void Update(Number) override {}
    void Add(IEntity& entity) override { m_entities.Add(&entity); }
    void Remove(IEntity& entity) override { m_entities.Remove(&entity); }

private:
    int m_groupId;
    OneOrMore<IEntity*> m_entities;
};

// All linked groups of the board. A group exists as long as it has members.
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

class LinkedEntityGroupManager : public ILinkedEntityGroupManager {
public:
    explicit LinkedEntityGroupManager(MatchLife& match) : m_match(match) {}

    void Update(Number dt) override;
    void Add(IEntity& entity, std::string_view groupType, int groupId) override;
    void Remove(IEntity& entity, std::string_view groupType, int groupId) override;
    Maybe<ILinkedEntityGroup> TryGetGroup(std::string_view groupType, int groupId) const override;
    const OneOrMore<ILinkedEntityGroup*>& GetOrCreateSubGroups(ILinkedEntityGroup& group) override;

private:
    OneOrMore<ILinkedEntityGroup*> CreateSubGroups(const ILinkedEntityGroup& group) const;

    MatchLife& m_match;
    engine::OrderedMap<std::string, std::vector<ILinkedEntityGroup*>> m_groups;
    engine::OrderedMap<const ILinkedEntityGroup*, OneOrMore<ILinkedEntityGroup*>> m_subGroups;
};

// The group that an entity on the board belongs to.
Maybe<ILinkedEntityGroup> GroupOf(const IEntity& entity);

}  // namespace match3
