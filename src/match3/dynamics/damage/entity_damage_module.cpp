/*
 * Takes hits for an entity and spreads them through its family. The module offers a hit to its
 * damageables in order, then passes it up to the parent and down to the children, whose modules do
 * the same. Each damageable filters the hit, claims credit for it and hands it to its acceptor;
 * its result says both whether the hit was taken and whether it may go on. The hit animation needs
 * Initialise to have run, and Update keeps itself scheduled only while that animation plays.
 */
#include "match3/dynamics/damage/entity_damage_module.h"

#include <algorithm>

#include "match3/core/entities/children.h"
#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/damage_acceptor.h"
#include "match3/dynamics/damage/damage_filter.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

DamageResult EntityDamageable::TryReceiveDamage(const EntityDamagePacket& packet) {
    // Not taken, but free to go on: a damageable that has no acceptor or whose condition doesn't
    // hold mustn't keep the hit from the next one.
    constexpr DamageResult k_refuse{false, true};
    if (!m_damageAcceptor || (m_anyDamageFilter && !m_anyDamageFilter->CurrentState())) return k_refuse;
    bool canContinue = true;
    if (m_specificDamageFilter) {
        const DamageResult filtered = m_specificDamageFilter->ShouldAllowSpecificDamage(packet);
        if (!filtered.allowed) return filtered;
        canContinue = filtered.canContinue;
    }
    EntityDamageBase& damage = packet.damage;
    // The claim comes after the filter and before the acceptor, so a hit that the filter rejects
    // claims nothing.
    ClaimCredit(damage);
    // Must come before the damage is accepted: the health picks its end animation at the moment it
    // runs out, and has to know by then that the damage is unlimited.
    if (damage.UnlimitedDamage()) m_damageAcceptor->HandleUnlimitedDamage();
    // A refusal by the acceptor, unlike one for want of an acceptor, stops the hit altogether:
    // later damageables, parent and children don't get it.
    if (!m_damageAcceptor->TryAcceptDamage(damage)) return {false, false};
    // Counts as taken if at least one reason lies outside the propagate flags. With the flags A, a
    // hit for A and B counts because of B; a hit for A alone doesn't, though the acceptor has
    // already dealt with it.
    return {HasAny(damage.Reason(), ~m_propagateDamageFlags), canContinue};
}

void EntityDamageable::ClaimCredit(const EntityDamageBase& damage) const {
    const Maybe<IEntityCredit> credit = m_entity.Lifecycle() ? m_entity.Lifecycle()->Credit() : Maybe<IEntityCredit>();
    const Maybe<IEntityCreditTaker> taker = credit ? damage.Source().DamageCreditTaker() : Maybe<IEntityCreditTaker>();
    if (taker) credit->TryTakeCredit(*taker);
}

EntityDamageModule::EntityDamageModule(IEntity& entity, const DamageSpecification& specification)
    : IEntityDamageModule(entity), m_specification(specification) {
    for (const auto& damageable : specification.damageables) {
        if (!damageable) continue;
        AddDamageable({entity, CreateSpecificDamageFilter(entity, damageable->specificDamageFilter.get()),
                       CreateDamageAcceptor(entity, damageable->acceptorType), damageable->propagateDamageFlags});
    }
}

void EntityDamageModule::Initialise() {
    // Without a mixer there is no driver, and PlayHitAnimation and Update then do nothing.
    if (const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity())) {
        MatchLife& match = Entity().Match();
        auto& animation =
            match.New<EntityViewAnimationInstance>(ViewSpecificationUtils::CreateEntityViewAnimation(m_specification.hitAnimation));
        m_hitAnimationDriver = match.New<EVDAnimation>("Damage", m_specification.hitAnimation, animation);
        m_hitAnimationDriver->SetActive(false);
        mixer->AddDriver(*m_hitAnimationDriver);
    }
    AddInhibitingModifiers(m_damageReadyCondition, Entity(), m_specification.inhibitingModifiers);
    m_damageReadyCondition.Evaluate();
}

void EntityDamageModule::Update() {
    if (!m_hitAnimationDriver || !m_hitAnimationDriver->Active()) return;
    EntityViewAnimationInstance& animation = *m_hitAnimationDriver->Value();
    animation.Update(Delta());
    if (animation.Complete()) {
        m_hitAnimationDriver->SetActive(false);
    } else {
        ScheduleUpdateNextFrame();
    }
}

void EntityDamageModule::PlayHitAnimation() {
    if (!m_hitAnimationDriver) return;
    m_hitAnimationDriver->SetActive(true);
    // Rewinds, so that a second hit during the animation shows it from the start.
    m_hitAnimationDriver->Value()->SetNormalisedProgress(0, true);
    m_hitAnimationDriver->Value()->SetTimeRate(1);
    ScheduleUpdateNextFrame();
}

// The index counts the damageables that were really added. Null entries in the settings got no
// place, so with a null first entry the second one has index 0. The index must belong to an
// existing damageable.
void EntityDamageModule::SetSpecificDamageFilter(Maybe<ISpecificDamageFilter> filter, int index) {
    m_damageables[static_cast<std::size_t>(index)].SetSpecificDamageFilter(filter);
}

bool EntityDamageModule::TryReceiveDamage(const EntityDamagePacket& packet) {
    // A locked or inhibited entity stops the hit completely: it isn't recorded as seen and doesn't
    // reach parent or children.
    if (!m_damageReadyCondition.CurrentState() || IsDamageLocked()) return false;
    // Set before the damageables are asked, so that it also covers a hit that they all refuse.
    m_lastSeenDamage = packet.damage;
    bool isDamaged = false;
    for (EntityDamageable& damageable : m_damageables) {
        const DamageResult result = damageable.TryReceiveDamage(packet);
        if (result.allowed) {
            isDamaged = true;
            m_lastSuccessfulDamage = packet.damage;
        }
        if (result.canContinue) continue;
        if (result.allowed) PlayHitAnimation();
        return isDamaged;
    }
    // Reached even if no damageable took the hit, so an entity can hand on damage that does
    // nothing to itself. The return value speaks of this entity alone.
    PassOn(packet);
    if (isDamaged) PlayHitAnimation();
    return isDamaged;
}

void EntityDamageModule::PassOn(const EntityDamagePacket& packet) {
    EntityDamageBase& damage = packet.damage;
    const Maybe<IEntity> parent = Entity().Parent();
    if ((m_specification.passDamageUpToParent || damage.UnlimitedDamage()) && parent && parent->Damage()) {
        // Naming this entity as the referrer lets the parent see that the hit came from below and
        // not send it down again.
        parent->Damage()->TryReceiveDamage({damage, Entity()});
    }
    const Maybe<IChildrenModule> children = Entity().Children();
    // A hit that came up from one child goes no further than this entity's parent; the other
    // children are spared.
    const bool cameFromChild = children && packet.referrer && children->HasChild(*packet.referrer);
    if ((m_specification.passDamageDownToChildren || damage.UnlimitedDamage()) && children && !cameFromChild) {
        TryDistributeDamageAmongstChildren(damage);
    }
}

void EntityDamageModule::TryDistributeDamageAmongstChildren(EntityDamageBase& damage) {
    // Sources are compared by address. They are noted when a child takes the hit, so a source that
    // every child refused may be tried again.
    if (std::ranges::count(m_sourcesDistributedToChildren, &damage.Source()) > 0) return;
    // Works on a copy, so the loops stay valid if a hit changes the entity's list of children.
    const std::vector<IEntity*> children = Entity().Children()->ChildEntities();
    const int count = static_cast<int>(children.size());
    const EntityDamagePacket packet{MakeChildDamage(damage), Entity()};
    if (damage.UnlimitedDamage()) {
        for (IEntity* child : children) TryDamageChild(*child, packet);
        return;
    }
    switch (m_specification.childDamageDistribution) {
        case ChildDamageDistributionEnum::None: return;
        case ChildDamageDistributionEnum::TargetFirstChild:
            for (IEntity* child : children) {
                if (child->AttachedToGrid() && TryDamageChild(*child, packet)) return;
            }
            return;
        case ChildDamageDistributionEnum::TargetEndmostChild:
            for (int i = count - 1; i > 0; --i) {  // the first child is never hit in this way
                if (children[i]->AttachedToGrid() && TryDamageChild(*children[i], packet)) return;
            }
            return;
        case ChildDamageDistributionEnum::TargetRandomChild: {
            const int start = Entity().Match().Random().Int(count);
            for (int i = 0; i < count; ++i) {
                // Starts at a random child and wraps around until one takes the hit: with 4
                // children and start 2 the order is 2, 3, 0, 1.
                if (TryDamageChild(*children[(start + i) % count], packet)) return;
            }
            return;
        }
    }
}

bool EntityDamageModule::TryDamageChild(IEntity& child, const EntityDamagePacket& packet) {
    // A child that an earlier hit in this frame has ended is still listed, but would waste this hit.
    if (!child.Valid() || (child.Lifecycle() && child.Lifecycle()->ShouldEnd())) return false;
    if (!child.Damage() || !child.Damage()->TryReceiveDamage(packet)) return false;
    m_sourcesDistributedToChildren.push_back(&packet.damage.Source());
    return true;
}

// Children get the hit with the scope Child, which their filter masks can tell from a direct one;
// source, amount and reason stay the same. Damage of other types is handed on as it is, scope
// included.
EntityDamageBase& EntityDamageModule::MakeChildDamage(EntityDamageBase& damage) {
    MatchLife& match = Entity().Match();
    if (dynamic_cast<EntityDamage*>(&damage)) {
        return match.New<EntityDamage>(damage.Source(), DamageScopeEnum::Child, damage.DamageAmount(), damage.Reason());
    }
    if (const auto* colour = dynamic_cast<ColourEntityDamage*>(&damage)) {
        return match.New<ColourEntityDamage>(damage.Source(), DamageScopeEnum::Child, damage.DamageAmount(), damage.Reason(),
                                             colour->SourceColour());
    }
    return damage;
}

bool EntityDamageable::EndsLifecycle() const { return dynamic_cast<const LifecycleDamageAcceptor*>(m_damageAcceptor.Get()) != nullptr; }

// The first damageable decides for the whole entity; an entity without damageables counts as
// ending its lifecycle.
bool EntityDamageModule::EndsLifecycle() const { return m_damageables.empty() || m_damageables.front().EndsLifecycle(); }

}  // namespace match3
