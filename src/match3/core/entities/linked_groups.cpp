/*
 * Keeps entities of the same group type and id together, from their attachment to the grid until
 * their lifecycle is about to end. The module of each entity listens for these two events and
 * calls the grid's manager, which creates a group for its first member and forgets it after its
 * last. On request the manager also divides a group into subgroups of adjacent members.
 */
#include "match3/core/entities/linked_groups.h"

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

IEntityGroupModule::IEntityGroupModule(IEntity& entity, const EntityGroupSpecification& specification, const EntityData* entityData)
    : EntityUpdatingModuleBase(entity),
      m_groupType(specification.defaultGroupType),
      m_id(EntityData::PropertyOr(entityData, "Group", specification.defaultGroupId)) {
    // Joining waits for this event, because the manager is reached through the grid.
    entity.OnEntityAttachedEvent.Add(this, &IEntityGroupModule::OnAttached);
}

void IEntityGroupModule::OnAttached(IEntity& entity) {
    entity.Grid()->LinkedEntityGroupManager().Add(entity, GroupType(), m_id);
    if (entity.Lifecycle()) entity.Lifecycle()->LifecycleWillEndEvent.Add(this, &IEntityGroupModule::OnLifecycleWillEnd);
}

void IEntityGroupModule::OnLifecycleWillEnd(IEntityLifecycleModule&) {
    if (Entity().Grid()) Entity().Grid()->LinkedEntityGroupManager().Remove(Entity(), GroupType(), m_id);
}

void ILinkedEntityGroupManager::Update(Number dt) {
    for (const auto& [type, groups] : m_groups) {
        for (ILinkedEntityGroup* group : groups) group->Update(dt);
    }
}

void ILinkedEntityGroupManager::Add(IEntity& entity, std::string_view groupType, int groupId) {
    // Ids are unique only within a group type, so both together name a group.
    Maybe<ILinkedEntityGroup> group = TryGetGroup(groupType, groupId);
    if (!group) {
        group = m_match.New<ILinkedEntityGroup>(groupId);
        m_groups[groupType].push_back(group.Get());
    }
    group->Add(entity);
}

void ILinkedEntityGroupManager::Remove(IEntity& entity, std::string_view groupType, int groupId) {
    const Maybe<ILinkedEntityGroup> group = TryGetGroup(groupType, groupId);
    if (!group) return;
    group->Remove(entity);
    if (group->Entities().Any()) return;
    std::vector<ILinkedEntityGroup*>& groups = m_groups.At(groupType);
    // The map holds plain pointers, so this drops the group from the list but doesn't destroy it.
    // A type without groups loses its entry too.
    std::erase(groups, group.Get());
    if (groups.empty()) m_groups.Remove(groupType);
}

Maybe<ILinkedEntityGroup> ILinkedEntityGroupManager::TryGetGroup(std::string_view groupType, int groupId) const {
    const std::vector<ILinkedEntityGroup*>* const groups = m_groups.Find(groupType);
    if (!groups) return {};
    const auto found = std::find_if(groups->begin(), groups->end(), [groupId](const auto* group) { return group->GroupId() == groupId; });
    return found == groups->end() ? nullptr : *found;
}

const OneOrMore<ILinkedEntityGroup*>& ILinkedEntityGroupManager::GetOrCreateSubGroups(ILinkedEntityGroup& group) {
    // The first division is kept: members that join or leave the group afterwards don't change it.
    if (!m_subGroups.Contains(&group)) m_subGroups.Set(&group, CreateSubGroups(group));
    return m_subGroups.At(&group);
}

// Each member with its neighbours joins the first group that has any of them. Two groups that meet later stay apart.
OneOrMore<ILinkedEntityGroup*> ILinkedEntityGroupManager::CreateSubGroups(const ILinkedEntityGroup& group) const {
    OneOrMore<ILinkedEntityGroup*> subGroups;
    // Members in columns 0, 2 and 1 of a row, in this order, end in one subgroup: the first brings
    // in column 1, and the second finds that subgroup through column 1.
    for (IEntity* member : group.Entities()) {
        std::vector<IEntity*> neighbourhood{member};
        for (IEntity* other : group.Entities()) {
            if (other != member && GridCoordinatesUtils::IsAdjacentTo(member->Position().Coordinates(), other->Position().Coordinates())) {
                neighbourhood.push_back(other);
            }
        }
        const auto* found = std::find_if(subGroups.begin(), subGroups.end(), [&](const ILinkedEntityGroup* subGroup) {
            return std::any_of(neighbourhood.begin(), neighbourhood.end(),
                               [&](IEntity* one) { return subGroup->Entities().Contains(one); });
        });
        if (found == subGroups.end()) {
            // The new subgroup takes the count before it is added as its id: 0, 1, 2 and so on.
            // The search ended past the last subgroup, so the position has to be taken anew after
            // adding.
            subGroups.Add(&m_match.New<ILinkedEntityGroup>(subGroups.Count()));
            found = subGroups.end() - 1;
        }
        for (IEntity* one : neighbourhood) {
            // Neighbours were often added by an earlier member; without this test they would be
            // listed twice.
            if (!(*found)->Entities().Contains(one)) (*found)->Add(*one);
        }
    }
    return subGroups;
}

// Empty for an entity without a group module or off the grid, and also once its group has lost its
// last member.
Maybe<ILinkedEntityGroup> GroupOf(const IEntity& entity) {
    if (!entity.Group() || !entity.Grid()) return {};
    return entity.Grid()->LinkedEntityGroupManager().TryGetGroup(entity.Group()->GroupType(), entity.Group()->Id());
}

}  // namespace match3
