/*
 * Judges whether a hit concerns one damageable and whether the damageables after it may still see
 * it. The factory picks the filter from the settings, and the filters build on each other through
 * calls to their base. Those for colour and parent test first and call the base last, so a hit
 * they turn away is not noted as seen. The tile filter calls its base early and adds its own tests
 * afterwards. Since the records are kept by damage number, the order in which hits are offered
 * affects the answers.
 */
#include "match3/dynamics/damage/damage_filter.h"

#include <algorithm>

#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/damage_specification.h"

namespace match3 {

namespace {

constexpr DamageResult k_allow{true, true};
constexpr DamageResult k_allowAndStop{true, false};
constexpr DamageResult k_refuse{false, true};
constexpr DamageResult k_refuseAndStop{false, false};

bool ComesFromParent(const EntityDamagePacket& packet, const IEntity& entity) {
    // An entity without a parent is ruled out first, so that an empty referrer cannot pass for an
    // empty parent.
    return entity.Parent() && packet.referrer == entity.Parent();
}

}  // namespace

Maybe<ISpecificDamageFilter> CreateSpecificDamageFilter(IEntity& entity, const SpecificDamageFilterSpecification* specification) {
    if (!specification) return {};
    MatchLife& match = entity.Match();
    const DamageScopeEnum mask = specification->mask;
    const DamageReasonEnum reasons = specification->allowedReasons;
    // Derived types are tested before their bases.
    if (const auto* colour = dynamic_cast<const ReceiveColourDamageFromParentDamageFilterSpecification*>(specification)) {
        return match.New<ReceiveColourDamageFromParentDamageFilter>(mask, reasons, colour->matchColour, entity);
    }
    if (dynamic_cast<const TileDamageFilterSpecification*>(specification)) {
        // Special and InGameBoost make 4 + 8 = 12. Reasons of 12, or 13 with Match, choose the
        // specials-only filter, while 14 includes Removal and gets the ordinary tile filter.
        const bool isForSpecialsOnly =
            HasAll(reasons, DamageReasonEnum::Special | DamageReasonEnum::InGameBoost) && !HasAny(reasons, DamageReasonEnum::Removal);
        if (isForSpecialsOnly) return match.New<SpecialsOnlyTileDamageFilter>(mask, reasons, entity);
        return match.New<TileDamageFilter>(mask, reasons, entity);
    }
    if (dynamic_cast<const ReceiveAnyDamageFromParentDamageFilterSpecification*>(specification)) {
        return match.New<ReceiveAnyDamageFromParentDamageFilter>(mask, reasons, entity);
    }
    if (const auto* colour = dynamic_cast<const ColourMatchDamageFilterSpecification*>(specification)) {
        return match.New<ColourMatchDamageFilter>(mask, reasons, colour->matchColour);
    }
    if (dynamic_cast<const UniqueSpecificDamageFilterSpecification*>(specification)) {
        return match.New<UniqueSpecificDamageFilter>(mask, reasons);
    }
    if (dynamic_cast<const IgnoreDamageSeenByChildrenDamageFilterSpecification*>(specification)) {
        // This filter and the next take neither mask nor reasons, so those settings have no effect
        // on them.
        return match.New<IgnoreDamageSeenByChildrenDamageFilter>(entity);
    }
    if (dynamic_cast<const BlockDamageFromNonChildrenDamageFilterSpecification*>(specification)) {
        return match.New<BlockDamageFromNonChildrenDamageFilter>(entity);
    }
    // The plain filter keeps no record, so the same damage can pass it repeatedly.
    return match.New<SpecificDamageFilter>(mask, reasons);
}

bool SeenDamages::Contains(const EntityDamageBase& damage) const {
    return std::find(m_ids.rbegin(), m_ids.rend(), damage.ID()) != m_ids.rend();
}

DamageResult SpecificDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    // With a mask of Direct and Adjacent, 1 + 4 = 5, a scope of Adjacent passes and one of
    // Location, 2, does not.
    const bool isAllowed = HasAll(m_damageMask, packet.damage.Scope()) && HasAll(m_allowedReasonsMask, packet.damage.Reason());
    return isAllowed ? k_allow : k_refuse;
}

DamageResult UniqueSpecificDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    SeenDamages& seen = m_sharedSeenDamage ? *m_sharedSeenDamage : m_seenDamage;
    if (seen.Contains(packet.damage)) return k_refuse;
    const DamageResult result = SpecificDamageFilter::ShouldAllowSpecificDamage(packet);
    // Only an allowed damage is noted. A filter whose masks refuse it therefore does not use it up
    // for others that share the record.
    if (result.allowed) seen.Add(packet.damage);
    return result;
}

DamageResult ColourMatchDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    // Damage that carries no colour skips the colour test but must still pass the masks and be
    // new.
    const auto* match = dynamic_cast<const ColourEntityDamage*>(&packet.damage);
    if (match && match->SourceColour() != m_matchColour) return k_refuse;
    return UniqueSpecificDamageFilter::ShouldAllowSpecificDamage(packet);
}

DamageResult ReceiveColourDamageFromParentDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    return ComesFromParent(packet, m_entity) ? ColourMatchDamageFilter::ShouldAllowSpecificDamage(packet) : k_refuse;
}

DamageResult ReceiveAnyDamageFromParentDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    return ComesFromParent(packet, m_entity) ? UniqueSpecificDamageFilter::ShouldAllowSpecificDamage(packet) : k_refuse;
}

DamageResult TileDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    const EntityDamageBase& damage = packet.damage;
    // Unlimited damage is let through before any mask or record is consulted, and it is not noted
    // either.
    if (damage.UnlimitedDamage()) return k_allow;
    // The base notes the hit as it passes, before the cover test below. A hit that found the tile
    // covered is thus refused if offered again once the cover is gone. The second record is this
    // class's own and also holds the causes of removals.
    if (!UniqueSpecificDamageFilter::ShouldAllowSpecificDamage(packet).allowed || m_seenDamage.Contains(damage)) return k_refuse;
    if (damage.Reason() == DamageReasonEnum::Removal) {
        m_seenDamage.Add(damage);
        // If hit 7 removes a piece and the removal arrives as damage 8 with 7 as its original,
        // both numbers are noted. Should 7 itself reach the tile later, it is refused.
        if (const auto* removal = dynamic_cast<const ModifiedEntityDamage*>(&damage)) m_seenDamage.Add(removal->OriginalDamage());
        return k_allowAndStop;
    }
    return IsCoveredFrom(damage) ? k_refuse : k_allowAndStop;
}

bool TileDamageFilter::IsCoveredFrom(const EntityDamageBase& damage) const {
    const Maybe<IGridLocation> location =
        m_entity.Grid() ? m_entity.Grid()->TryGetLocation(m_entity.Position().Coordinates()) : Maybe<IGridLocation>();
    // Off the grid the tile counts as covered, so a direct hit is refused.
    if (!location) return true;
    return std::ranges::any_of(location->AllUnits(), [&](const IEntityUnit* unit) {
        const IEntity& other = unit->Entity();
        // The tile itself, the source of the damage, entities without a damage module and specials
        // do not count as cover.
        return &other != &m_entity && &other != &damage.Source().Entity() && other.Damage() && !other.Special();
    });
}

DamageResult SpecialsOnlyTileDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    if (packet.damage.Reason() == DamageReasonEnum::Removal) {
        // The source of a removal is read as the removed piece, whose last seen damage tells what
        // caused the removal.
        const Maybe<IEntityDamageModule> removed = packet.damage.Source().Entity().Damage();
        const Maybe<EntityDamageBase> cause = removed ? removed->LastSeenDamage() : Maybe<EntityDamageBase>();
        if (cause && (cause->Reason() == DamageReasonEnum::Special || cause->Reason() == DamageReasonEnum::InGameBoost))
            return k_allowAndStop;
    }
    // The factory uses this filter only when the reasons lack Removal, so a removal with another
    // cause fails the base's masks, unless it is unlimited.
    return TileDamageFilter::ShouldAllowSpecificDamage(packet);
}

DamageResult IgnoreDamageSeenByChildrenDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    const Maybe<IChildrenModule> children = m_entity.Children();
    if (!children) return k_refuse;
    // A direct hit is stopped only if a child has passed up the same damage before. Otherwise, and
    // when unlimited, it goes on to the next damageable.
    if (!packet.referrer) return m_seenDamage.Contains(packet.damage) && !packet.damage.UnlimitedDamage() ? k_refuseAndStop : k_refuse;
    if (!children->HasChild(*packet.referrer)) return k_refuse;
    m_seenDamage.Add(packet.damage);
    return k_refuseAndStop;
}

DamageResult BlockDamageFromNonChildrenDamageFilter::ShouldAllowSpecificDamage(const EntityDamagePacket& packet) {
    // A damage relayed upwards with the child as referrer does not qualify; only the new damage
    // made by ChildDamageAcceptor does.
    const bool isForwardedByChild = m_entity.Children() && !packet.referrer && packet.damage.Scope() == DamageScopeEnum::Child;
    return isForwardedByChild ? k_refuse : k_refuseAndStop;
}

}  // namespace match3
