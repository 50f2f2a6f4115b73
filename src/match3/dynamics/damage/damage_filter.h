#pragma once

#include <vector>

#include "match3/dynamics/damage/damage.h"

namespace match3 {

class SpecificDamageFilterSpecification;

// Says whether a damage concerns one damageable of an entity, and whether the damageables after it still see it.
class ISpecificDamageFilter {
public:
    virtual ~ISpecificDamageFilter() = default;
    virtual DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) = 0;
};

// The kind of filter that the settings ask for; without settings there is none.
Maybe<ISpecificDamageFilter> CreateSpecificDamageFilter(IEntity& entity, const SpecificDamageFilterSpecification* specification);

// Damages that somebody has taken note of.
class SeenDamages {
public:
    bool Contains(const EntityDamageBase& damage) const;
    void Add(const EntityDamageBase& damage) { m_ids.push_back(damage.ID()); }

private:
    std::vector<std::uint64_t> m_ids;  // a plain list, as an entity sees few damages in its life
};

// Lets a damage through when its scope and its reason lie wholly within the masks.
class SpecificDamageFilter : public ISpecificDamageFilter {
public:
    SpecificDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask)
        : m_damageMask(damageMask), m_allowedReasonsMask(allowedReasonsMask) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    DamageScopeEnum m_damageMask;
    DamageReasonEnum m_allowedReasonsMask;
};

// Lets each damage through once. Filters that share what they have seen do so together.
class UniqueSpecificDamageFilter : public SpecificDamageFilter {
public:
    UniqueSpecificDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask,
                               Maybe<SeenDamages> previouslySeenDamage = {})
        : SpecificDamageFilter(damageMask, allowedReasonsMask), m_sharedSeenDamage(previouslySeenDamage) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    SeenDamages m_seenDamage;
    Maybe<SeenDamages> m_sharedSeenDamage;
};

// Keeps matches of other colours from doing an entity harm.
class ColourMatchDamageFilter : public UniqueSpecificDamageFilter {
public:
    ColourMatchDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask, MatchColorEnum matchColour)
        : UniqueSpecificDamageFilter(damageMask, allowedReasonsMask), m_matchColour(matchColour) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    MatchColorEnum m_matchColour;
};

// The filter for children that are hurt only through their parent.
class ReceiveColourDamageFromParentDamageFilter : public ColourMatchDamageFilter {
public:
    ReceiveColourDamageFromParentDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask, MatchColorEnum matchColour,
                                              IEntity& entity)
        : ColourMatchDamageFilter(damageMask, allowedReasonsMask, matchColour), m_entity(entity) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    IEntity& m_entity;
};

class ReceiveAnyDamageFromParentDamageFilter : public UniqueSpecificDamageFilter {
public:
    ReceiveAnyDamageFromParentDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask, IEntity& entity)
        : UniqueSpecificDamageFilter(damageMask, allowedReasonsMask), m_entity(entity) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    IEntity& m_entity;
};

// The filter for what lies under the pieces of a cell: it is hit when the piece above it is removed, but not by the same hit as that piece,
// and directly only when no ordinary piece covers it.
class TileDamageFilter : public UniqueSpecificDamageFilter {
public:
    TileDamageFilter(DamageScopeEnum damageMask, DamageReasonEnum allowedReasonsMask, IEntity& entity)
        : UniqueSpecificDamageFilter(damageMask, allowedReasonsMask), m_entity(entity) {}

    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    bool IsCoveredFrom(const EntityDamageBase& damage) const;

    IEntity& m_entity;
    SeenDamages m_seenDamage;  // removals that were taken, and the damages that caused them
};

// A tile's filter that lets through, of all removals, only those by specials and boosts.
class SpecialsOnlyTileDamageFilter : public TileDamageFilter {
public:
    using TileDamageFilter::TileDamageFilter;
    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;
};

// Lets nothing through itself. Damage that a child has passed up ends here, also when it comes again directly.
class IgnoreDamageSeenByChildrenDamageFilter : public ISpecificDamageFilter {
public:
    explicit IgnoreDamageSeenByChildrenDamageFilter(IEntity& entity) : m_entity(entity) {}
    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    IEntity& m_entity;
    SeenDamages m_seenDamage;
};

// Lets nothing through itself, and only what a child's acceptor forwarded reaches the next damageable.
class BlockDamageFromNonChildrenDamageFilter : public ISpecificDamageFilter {
public:
    explicit BlockDamageFromNonChildrenDamageFilter(IEntity& entity) : m_entity(entity) {}
    DamageResult ShouldAllowSpecificDamage(const EntityDamagePacket& packet) override;

private:
    IEntity& m_entity;
};

}  // namespace match3
