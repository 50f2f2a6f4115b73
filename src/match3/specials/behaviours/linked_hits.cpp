/*
 * Plays animations across a group of linked entities when one of them is hit, loses a child or
 * gets an invalid tap. Two behaviours do this: one drives the entity and its children, the other
 * picks animations for the entity by the health it has left. In both, Initialise hooks the
 * handlers, a handler gathers the same behaviour from the members of the group and calls Play on
 * them, and Play puts an animation on a driver and schedules an update. Update then steps the
 * animation by the frame time.
 */
#include "match3/specials/behaviours/linked_hits.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/damage/health.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<ChildrenBasedLinkedEntityHitBehaviourExtraProxySO> s_childrenBased;
static const engine::Registered<HealthBasedLinkedEntityHitBehaviourExtraProxySO> s_healthBased;

namespace {

// Entities that aren't valid or lack this behaviour are left out. The entity that asks is in the
// result too if the group contains it. Without a group the result is empty, so callers can loop
// over it without a check.
template <class Module>
std::vector<Module*> MembersOf(const Maybe<ILinkedEntityGroup>& group) {
    std::vector<Module*> members;
    if (!group) return members;
    for (const IEntity* entity : group->Entities()) {
        if (!entity->Valid()) continue;
        if (const Maybe<Module> module = TryGetBehaviourModule<Module>(*entity)) members.push_back(module.Get());
    }
    return members;
}

// Falls back to a default-constructed animation when the entity can't be pressed or its pressable
// module has no settings.
EntityViewAnimation InvalidTapAnimationOf(const IEntity& entity) {
    const EVDAnimationSpecification* const settings = entity.Pressable() ? entity.Pressable()->GetAnimationSpecification() : nullptr;
    return settings ? ViewSpecificationUtils::CreateEntityViewAnimation(*settings) : EntityViewAnimation();
}

// The animation for that health, as the list begins with a health of 1; null when it has none.
const EntityViewAnimation* ForHealth(const std::vector<EntityViewAnimation>& animations, int health) {
    // With three animations, a health of 3 gives index 2, while 0 and 4 give null. The result
    // points into the list, so it lasts only as long as the list stays unchanged.
    return health >= 1 && health <= static_cast<int>(animations.size()) ? &animations[static_cast<std::size_t>(health - 1)] : nullptr;
}

}  // namespace

void ChildrenBasedLinkedEntityHitBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification);
    f("RemainingEntitiesUponRemovalAnimation", remainingEntitiesUponRemovalAnimation)("IdleAnimationOverride", idleAnimationOverride);
    f("ChildrenAnimationSpecification", childrenAnimationSpecification);
    f("RemainingChildrenUponRemovalAnimations", remainingChildrenUponRemovalAnimations);
    f("ChildRemovalAnimationMode", childRemovalAnimationMode, engine::FieldStyle::ByName);
    f("ChildrenIdleAnimationOverride", childrenIdleAnimationOverride);
    f("RandomlyAssignedChildIdleAnimations", randomlyAssignedChildIdleAnimations);
    f("DelayBetweenRandomChildIdleAnimations", delayBetweenRandomChildIdleAnimations);
    f("IgnoreNonAdjacentSubgroups", ignoreNonAdjacentSubgroups);
}

void ChildrenBasedLinkedEntityHitBehaviourModule::Initialise() {
    using Mode = ChildrenBasedLinkedEntityHitBehaviourExtraProxySO::ChildRemovalMode;
    if (const Maybe<IChildrenModule> children = Entity().Children()) {
        const bool reacts = !m_settings.remainingChildrenUponRemovalAnimations.empty();
        const bool waitsForHealth = m_settings.childRemovalAnimationMode == Mode::ChildHealthDepleted;
        // In this mode one listener on the children module is enough. The other mode has to listen
        // to the health of each child in the loop below.
        if (reacts && !waitsForHealth) {
            children->OnChildEntityRemovedEvent.Add(this, &ChildrenBasedLinkedEntityHitBehaviourModule::OnChildEntityRemoved);
        }
        for (IEntity* child : children->ChildEntities()) {
            // Only the children present now are hooked and given a driver. In this mode a child
            // without health never starts a reaction.
            if (reacts && waitsForHealth && child->Health()) {
                child->Health()->OnHealthDepleted.Add(this, &ChildrenBasedLinkedEntityHitBehaviourModule::OnChildEntityRemoved);
            }
            const auto driver = AddAnimationDriver(*child, "GroupedChildEntity", m_settings.childrenAnimationSpecification, nullptr);
            // Children without a driver stay out of the list, so the loops over m_children can use
            // the driver without a check.
            if (driver) m_children.push_back({driver});
        }
    }
    if (Entity().Pressable()) {
        Entity().Pressable()->OnInvalidTapTriggeredEvent.Add(this, &ChildrenBasedLinkedEntityHitBehaviourModule::OnInvalidTap);
    }
}

// Looks the group up on first use and keeps it; a failed lookup isn't kept and is tried again at
// the next call. With ignoreNonAdjacentSubgroups the group is narrowed to the subgroup that
// contains this entity. If no subgroup does, the whole group stays.
Maybe<ILinkedEntityGroup> ChildrenBasedLinkedEntityHitBehaviourModule::Group() {
    if (m_group) return m_group;
    m_group = GroupOf(Entity());
    if (!m_group || !m_settings.ignoreNonAdjacentSubgroups) return m_group;
    for (ILinkedEntityGroup* subgroup : Entity().Grid()->LinkedEntityGroupManager().GetOrCreateSubGroups(*m_group)) {
        if (!subgroup->Entities().Contains(&Entity())) continue;
        m_group = subgroup;
        break;
    }
    return m_group;
}

std::vector<ChildrenBasedLinkedEntityHitBehaviourModule*> ChildrenBasedLinkedEntityHitBehaviourModule::Members() {
    return MembersOf<ChildrenBasedLinkedEntityHitBehaviourModule>(Group());
}

// Serves both removal modes. The child isn't needed, as the whole group reacts and not just its
// siblings.
void ChildrenBasedLinkedEntityHitBehaviourModule::OnChildEntityRemoved(IEntity&) {
    TriggerAnimation(AnimationType::RemainingEntitiesUponRemovalAnimation, AnimationType::RemainingChildrenUponRemovalAnimations);
}

// The children get the tap animation of their container too, because GetAnimation reads it from
// the container's pressable module.
void ChildrenBasedLinkedEntityHitBehaviourModule::OnInvalidTap() { TriggerAnimation(AnimationType::InvalidTap, AnimationType::InvalidTap); }

// Each member takes the animations from its own settings. An entity without a group plays nothing,
// not even on itself, since Members is then empty.
void ChildrenBasedLinkedEntityHitBehaviourModule::TriggerAnimation(AnimationType selfAnimationType, AnimationType childrenAnimationType) {
    for (ChildrenBasedLinkedEntityHitBehaviourModule* member : Members()) member->Play(selfAnimationType, childrenAnimationType);
}

void ChildrenBasedLinkedEntityHitBehaviourModule::Play(AnimationType selfAnimationType, AnimationType childrenAnimationType) {
    // The container's own driver is made at the first Play. Until then m_self counts as idle, so
    // Advance passes over it.
    if (!m_self.driver) m_self.driver = AddAnimationDriver(Entity(), "GroupedChildEntity", m_settings.animationSpecification, nullptr);
    if (m_self.driver) Apply(m_self, GetAnimation(selfAnimationType), false);
    // GetAnimation is called anew for each child, so a random choice can differ from child to
    // child.
    for (Shown& child : m_children) Apply(child, GetAnimation(childrenAnimationType), false);
    ScheduleUpdateNextFrame();
}

EntityViewAnimation ChildrenBasedLinkedEntityHitBehaviourModule::GetAnimation(AnimationType type) const {
    switch (type) {
        case AnimationType::InvalidTap: return InvalidTapAnimationOf(Entity());
        case AnimationType::RemainingEntitiesUponRemovalAnimation: return m_settings.remainingEntitiesUponRemovalAnimation;
        case AnimationType::RemainingChildrenUponRemovalAnimations:
            return Entity().Match().Random().Choose(m_settings.remainingChildrenUponRemovalAnimations);
    }
    return {};
}

void ChildrenBasedLinkedEntityHitBehaviourModule::Apply(Shown& shown, const EntityViewAnimation& animation, bool isIdle) const {
    auto& instance = EntityViewAnimationInstance::Play(Entity().Match(), animation, true);
    if (!isIdle) instance.SetNormalisedProgress(0, true);  // starts anew even if the last one is still shown
    shown.driver->SetValue(instance);
    // An entry marked as idle is no longer stepped by Advance until another animation is put on
    // it.
    shown.isIdle = isIdle;
}

bool ChildrenBasedLinkedEntityHitBehaviourModule::Advance(Shown& shown, const EntityViewAnimation& idle) const {
    if (shown.isIdle || !shown.driver || !shown.driver->Value()) return false;
    // Completion is tested before the step. The update that reaches the end therefore still
    // returns true, which schedules one more frame, and in that frame the idle animation takes
    // over.
    if (shown.driver->Value()->Complete()) {
        Apply(shown, idle, true);
        return false;
    }
    shown.driver->Value()->Update(Delta());
    return true;
}

void ChildrenBasedLinkedEntityHitBehaviourModule::Update() {
    bool isBusy = Advance(m_self, m_settings.idleAnimationOverride);
    // The operator |= doesn't short-circuit, so each child is advanced even when an earlier one is
    // already busy.
    for (Shown& child : m_children) isBusy |= Advance(child, m_settings.childrenIdleAnimationOverride);
    if (!m_settings.randomlyAssignedChildIdleAnimations.empty()) {
        // With random idle animations the update keeps rescheduling itself, since the timer in
        // UpdateRandomIdle has to run on while nothing else moves.
        isBusy = true;
        // The timer stands still while the container shows an animation of its own.
        if (m_self.isIdle) UpdateRandomIdle();
    }
    if (isBusy) ScheduleUpdateNextFrame();
}

// Plays a random idle animation now and then. The first entity of the group keeps the time for all.
void ChildrenBasedLinkedEntityHitBehaviourModule::UpdateRandomIdle() {
    const Maybe<ILinkedEntityGroup> group = Group();
    // Without this test each member would run its own timer, and a group of four would start four
    // animations per delay instead of one.
    if (!group || group->Entities().First() != &Entity()) return;
    m_timeSinceRandomIdle += Delta();
    if (m_timeSinceRandomIdle < m_settings.delayBetweenRandomChildIdleAnimations) return;
    std::vector<ChildrenBasedLinkedEntityHitBehaviourModule*> members = Members();
    if (members.empty()) return;
    Entity().Match().Random().Choose(members)->StartRandomIdle();
    // The time beyond the delay is dropped: with a delay of 2, a timer at 1.9 and a step of 0.2,
    // the animation starts at 2.1 and the count begins again at 0, not at 0.1.
    m_timeSinceRandomIdle = 0;
}

void ChildrenBasedLinkedEntityHitBehaviourModule::StartRandomIdle() {
    // Chosen once, before the loop, so all children of this container show the same animation.
    const EntityViewAnimation& animation = Entity().Match().Random().Choose(m_settings.randomlyAssignedChildIdleAnimations);
    for (Shown& child : m_children) {
        child.driver->SetValue(EntityViewAnimationInstance::Play(Entity().Match(), animation, false));
        // Lets Advance step the animation and put the children's idle animation back when it is
        // over.
        child.isIdle = false;
    }
    ScheduleUpdateNextFrame();
}

void HealthBasedLinkedEntityHitBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("IndirectHitLinkedEntityAnimation", indirectHitLinkedEntityAnimation);
    f("DirectHitLinkedEntityAnimations", directHitLinkedEntityAnimations)("HealthIdleAnimations", healthIdleAnimations);
}

void HealthBasedLinkedEntityHitBehaviourModule::Initialise() {
    if (Entity().Health()) {
        Entity().Health()->OnHealthModifiedEvent.Add(this, &HealthBasedLinkedEntityHitBehaviourModule::OnHealthModified);
    }
    if (Entity().Pressable()) {
        Entity().Pressable()->OnInvalidTapTriggeredEvent.Add(this, &HealthBasedLinkedEntityHitBehaviourModule::OnInvalidTap);
    }
}

void HealthBasedLinkedEntityHitBehaviourModule::OnHealthModified(const std::vector<IEntityHealth*>&) {
    // Must be set before the loop, which normally reaches this entity too, as PlayHitAnimation
    // tells a direct hit from an indirect one by it. If A and then B are hit in one frame, B first
    // shows the indirect animation and then, at its own event, the direct one; A keeps to the
    // direct one.
    m_isHealthModifiedThisFrame = true;
    // Needed even if no animation starts, because Update is what clears the flag.
    ScheduleUpdateNextFrame();
    for (auto* member : MembersOf<HealthBasedLinkedEntityHitBehaviourModule>(GroupOf(Entity()))) member->PlayHitAnimation();
}

void HealthBasedLinkedEntityHitBehaviourModule::OnInvalidTap() {
    for (auto* member : MembersOf<HealthBasedLinkedEntityHitBehaviourModule>(GroupOf(Entity()))) {
        member->Play(InvalidTapAnimationOf(member->Entity()));
    }
}

// A direct hit picks its animation by the health that is left: going from 3 to 2 plays the second
// entry. With 0 left, or more than the list covers, this entity plays nothing, while an indirect
// hit doesn't depend on health.
void HealthBasedLinkedEntityHitBehaviourModule::PlayHitAnimation() {
    const EntityViewAnimation* const animation =
        m_isHealthModifiedThisFrame ? ForHealth(m_settings.directHitLinkedEntityAnimations, GetLargestRemainingHealth(Entity()))
                                    : &m_settings.indirectHitLinkedEntityAnimation;
    if (animation) Play(*animation);
}

void HealthBasedLinkedEntityHitBehaviourModule::Play(const EntityViewAnimation& animation) {
    if (!m_animationViewDriver) {
        m_animationViewDriver = AddAnimationDriver(Entity(), "HealthBasedLinkedEntityHit", m_settings.animationSpecification, nullptr);
    }
    if (!m_animationViewDriver) return;
    // The sequence holds the given animation and then the idle one for the present health. If that
    // health has no idle entry, the sequence ends with the given animation.
    std::vector<EntityViewAnimation> animations{animation};
    const EntityViewAnimation* const idle = ForHealth(m_settings.healthIdleAnimations, GetLargestRemainingHealth(Entity()));
    if (idle) animations.push_back(*idle);
    auto& sequence = Entity().Match().New<EntityViewAnimationSequenceInstance>(animations);
    sequence.SetTimeRate(1);
    sequence.SetNormalisedProgress(0, true);  // starts anew even during the last hit's animation
    m_animationViewDriver->SetValue(sequence);
    m_animationViewDriver->SetActive(true);
    ScheduleUpdateNextFrame();
}

void HealthBasedLinkedEntityHitBehaviourModule::Update() {
    // Comes before the early return, so the flag is cleared even when there is nothing to animate.
    m_isHealthModifiedThisFrame = false;
    // Play gives the driver a value as soon as it has made it, so a driver found here has one.
    if (!m_animationViewDriver || m_animationViewDriver->Value()->Complete()) return;
    m_animationViewDriver->Value()->Update(Delta());
    ScheduleUpdateNextFrame();
}

}  // namespace match3
