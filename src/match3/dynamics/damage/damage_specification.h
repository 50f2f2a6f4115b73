/*
 * Holds the settings that decide how an entity takes damage. A DamageSpecification lists the
 * damageables, each joining a filter to the kind of acceptor that handles what gets through, and
 * says where a hit travels next. EntityDamageModule builds its damageables from them and goes on
 * reading them while hits arrive.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "match3/dynamics/damage/damage.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// Which damages get through: all their flags must lie within the masks. The derived types ask for more.
class SpecificDamageFilterSpecification : public engine::Described {
public:
    DamageScopeEnum mask = DamageScopeEnum::None;
    DamageReasonEnum allowedReasons = DamageReasonEnum::None;

    void Describe(engine::Fields& f) override;
};

// Lets each damage through once.
class UniqueSpecificDamageFilterSpecification : public SpecificDamageFilterSpecification {};

class ColourMatchDamageFilterSpecification : public UniqueSpecificDamageFilterSpecification {
public:
    MatchColorEnum matchColour = MatchColorEnum::Wildcard;

    void Describe(engine::Fields& f) override;
};

class ReceiveColourDamageFromParentDamageFilterSpecification : public ColourMatchDamageFilterSpecification {};
class ReceiveAnyDamageFromParentDamageFilterSpecification : public SpecificDamageFilterSpecification {};
class TileDamageFilterSpecification : public UniqueSpecificDamageFilterSpecification {};
class IgnoreDamageSeenByChildrenDamageFilterSpecification : public SpecificDamageFilterSpecification {};
class BlockDamageFromNonChildrenDamageFilterSpecification : public SpecificDamageFilterSpecification {};

// One way in which an entity takes damage: what it lets through, and who deals with it.
class DamageableSpecification : public engine::Asset {
public:
    enum class AcceptorTypes { Lifecycle, Health, Pressable, SpawningContainer, Child };

    AcceptorTypes acceptorType = AcceptorTypes::Lifecycle;
    engine::Shared<const SpecificDamageFilterSpecification> specificDamageFilter;
    // A hit whose reasons all lie within these flags still reaches the acceptor, but is reported
    // as not taken. One further reason outside them makes it count.
    DamageReasonEnum propagateDamageFlags = DamageReasonEnum::None;

    void Describe(engine::Fields& f) override;
};

enum class ChildDamageDistributionEnum { None, TargetEndmostChild, TargetRandomChild, TargetFirstChild };

struct DamageSpecification {
    // The order matters: hits are offered from front to back, and one damageable can keep a hit
    // from those behind it. Null entries are skipped.
    std::vector<std::shared_ptr<const DamageableSpecification>> damageables;
    bool passDamageUpToParent = false;
    bool passDamageDownToChildren = false;
    // Concerns limited damage. None keeps it from the children even if passDamageDownToChildren is
    // set, while unlimited damage goes to parent and children whatever these settings say.
    ChildDamageDistributionEnum childDamageDistribution = ChildDamageDistributionEnum::None;
    EVDAnimationSpecification hitAnimation;
    std::vector<std::string> inhibitingModifiers;

    void Describe(engine::Fields& f);
};

}  // namespace match3
