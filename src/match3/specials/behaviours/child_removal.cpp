/*
 * Ties the fate of a container or blocker to that of its child entities. The behaviours subscribe
 * to events in Initialise and do nothing for an entity without children; from then on they act
 * only when an event arrives. One turns depleted children into lost health, one ends its entity
 * with the last child, and one waits until a whole group is empty, for which the modules read each
 * other's flags.
 */
#include "match3/specials/behaviours/child_removal.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO> s_receiveDamage;
static const engine::Registered<EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO> s_groupDestruction;

void ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO::Describe(engine::Fields& f) {
    f("DestroyRemainingChildrenOnRemoval", destroyRemainingChildrenOnRemoval);
}

void ReceiveDamageFromRemovedChildEntitiesBehaviourModule::Initialise() {
    if (!Entity().Children()) return;
    // Only children present at this moment are watched; one added later costs the blocker no
    // health.
    for (const IEntity* child : Entity().Children()->ChildEntities()) {
        if (!child->Health()) continue;
        child->Health()->OnHealthDepleted.Add(this, &ReceiveDamageFromRemovedChildEntitiesBehaviourModule::OnChildRemoved);
    }
    if (!m_settings.destroyRemainingChildrenOnRemoval) return;
    Entity().OnEntityDestroyedEvent.Add(this, &ReceiveDamageFromRemovedChildEntitiesBehaviourModule::DestroyChildren);
}

void ReceiveDamageFromRemovedChildEntitiesBehaviourModule::OnChildRemoved(IEntity&) {
    // With 3 health and three watched children, the blocker reaches 0 when the third child is
    // depleted.
    if (Entity().Health()) Entity().Health()->TryModifyHealth(-1);
}

void ReceiveDamageFromRemovedChildEntitiesBehaviourModule::DestroyChildren(IEntity& entity) {
    // Children needs no null check, because Initialise subscribes this method only when there are
    // children.
    for (IEntity* child : entity.Children()->ChildEntities()) {
        if (child->Valid()) child->TryDestroy();
    }
}

void RemoveWhenAllChildrenRemovedBehaviourModule::Initialise() {
    if (!Entity().Children()) return;
    Entity().Children()->OnAllChildrenRemoved.Add(this, &RemoveWhenAllChildrenRemovedBehaviourModule::AllChildrenRemoved);
}

void RemoveWhenAllChildrenRemovedBehaviourModule::AllChildrenRemoved() { TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Destroy); }

void EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO::Describe(engine::Fields& f) { f("DestroyMessages", destroyMessages); }

void EntityGroupDestructionOnAllContentsRemovedBehaviourModule::Initialise() {
    if (!Entity().Children()) return;
    Entity().Children()->OnAllChildrenRemoved.Add(this, &EntityGroupDestructionOnAllContentsRemovedBehaviourModule::OnAllChildrenRemoved);
}

void EntityGroupDestructionOnAllContentsRemovedBehaviourModule::OnAllChildrenRemoved() {
    using Module = EntityGroupDestructionOnAllContentsRemovedBehaviourModule;
    // Set before the group is checked, so that this container counts itself as empty. In a group
    // of three, the first two calls stop at the all_of test and the third ends all three.
    m_isContentRemoved = true;
    Entity().Children()->OnAllChildrenRemoved.Remove(this, &Module::OnAllChildrenRemoved);
    const auto group = GroupOf(Entity());
    if (!group) return;
    const std::vector<IEntity*> members(group->Entities().begin(), group->Entities().end());
    const auto isEmpty = [](const IEntity* member) {
        // Also finds the module inside a combined behaviour. A member without this module counts
        // as not empty and so keeps the group in place.
        const Maybe<Module> module = TryGetBehaviourModule<Module>(*member);
        return module && module->m_isContentRemoved;
    };
    if (!std::all_of(members.begin(), members.end(), isEmpty)) return;
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) {
        for (const std::string& message : m_settings.destroyMessages) view->ProcessMessage(message);
    }
    for (const IEntity* member : members) {
        TryEndLifecycle(*member, EntityLifecycleEndFlagsEnum::Destroy);
        // Updating here carries the ending through lifecycle and view within this call, rather
        // than at each member's own next update.
        if (member->Lifecycle()) member->Lifecycle()->Update();
        if (member->View()) member->View()->Update();
    }
}

}  // namespace match3
