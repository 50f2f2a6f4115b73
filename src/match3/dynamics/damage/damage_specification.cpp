/*
 * Describes the damage settings to the engine's data system. The static objects register the
 * types, and each Describe ties the keys of the data to the fields they fill, so a changed key no
 * longer matches data written with the old one.
 */
#include "match3/dynamics/damage/damage_specification.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Nothing below refers to these objects; they exist for what their construction does.
static const engine::Registered<SpecificDamageFilterSpecification> s_specific;
static const engine::Registered<UniqueSpecificDamageFilterSpecification> s_unique;
static const engine::Registered<ColourMatchDamageFilterSpecification> s_colourMatch;
static const engine::Registered<ReceiveColourDamageFromParentDamageFilterSpecification> s_colourFromParent;
static const engine::Registered<ReceiveAnyDamageFromParentDamageFilterSpecification> s_anyFromParent;
static const engine::Registered<TileDamageFilterSpecification> s_tile;
static const engine::Registered<IgnoreDamageSeenByChildrenDamageFilterSpecification> s_ignoreSeenByChildren;
static const engine::Registered<BlockDamageFromNonChildrenDamageFilterSpecification> s_blockNonChildren;
static const engine::Registered<DamageableSpecification> s_damageable;

void SpecificDamageFilterSpecification::Describe(engine::Fields& f) { f("Mask", mask)("AllowedReasons", allowedReasons); }

void ColourMatchDamageFilterSpecification::Describe(engine::Fields& f) {
    // The base comes first, as without this call the mask and the allowed reasons would be left
    // out for colour filters.
    SpecificDamageFilterSpecification::Describe(f);
    f("MatchColour", matchColour, engine::FieldStyle::ByName);
}

void DamageableSpecification::Describe(engine::Fields& f) {
    f("AcceptorType", acceptorType, engine::FieldStyle::ByName)("SpecificDamageFilter", specificDamageFilter);
    f("PropagateDamageFlags", propagateDamageFlags);
}

void DamageSpecification::Describe(engine::Fields& f) {
    // The order of the damageables matters, because the filter of one can keep a hit from those
    // after it.
    f("Damageables", damageables)("PassDamageUpToParent", passDamageUpToParent)("PassDamageDownToChildren", passDamageDownToChildren);
    f("ChildDamageDistribution", childDamageDistribution, engine::FieldStyle::ByName)("HitAnimation", hitAnimation);
    f("InhibitingModifiers", inhibitingModifiers);
}

}  // namespace match3
