/*
 * Ties the named data fields of the specials' extras to their members and registers the extra
 * types. A Describe method hands pairs of a name and a member to the given Fields object, one
 * after the other. The names are keys of the data, so they have to stay as they are even if a
 * member is renamed.
 */
#include "match3/specials/pieces/special_extras.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// These objects are not used again below; they work through their construction, which happens
// during static initialisation.
static const engine::Registered<LineBombExtraProxySO> s_lineBomb;
static const engine::Registered<AreaBombExtraProxySO> s_areaBomb;
static const engine::Registered<TargetBombWithPlusShapedBlastExtraProxySO> s_targetBomb;
static const engine::Registered<DoubleTargetBombExtraProxySO> s_doubleTargetBomb;
static const engine::Registered<ColourBombExtraProxySO> s_colourBomb;
static const engine::Registered<ColourBombComboExtraProxySO> s_colourBombCombo;
static const engine::Registered<InGameBoostExtraProxySO> s_inGameBoost;
static const engine::Registered<PassengerEntityDamageExtraProxySO> s_passenger;

void LineBombExtraProxySO::Describe(engine::Fields& f) { f("ActivatingMessages", activatingMessages); }

void AreaBombExtraProxySO::Describe(engine::Fields& f) {
    // The calls can be chained because each one returns something that takes the next pair.
    f("BlastSpeed", blastSpeed)("BlastRadius", blastRadius)("InstantBlast", instantBlast);
}

void DoubleTargetBombExtraProxySO::Describe(engine::Fields& f) {
    f("SpawnOffset", spawnOffset)("MinSpawnAngle", minSpawnAngle)("MaxSpawnAngle", maxSpawnAngle);
    // The count is 2 unless the data changes it, which puts one projectile at the smallest and one
    // at the largest angle.
    f("NumProjectilesToSpawn", numProjectilesToSpawn);
}

void ColourBombExtraProxySO::Describe(engine::Fields& f) {
    f("TriggerIntroAnimation", triggerIntroAnimation)("TriggerLoopAnimation", triggerLoopAnimation);
    f("DisappearAnimation", disappearAnimation)("EntityTargetedAnimation", entityTargetedAnimation);
    f("TargetAcquisitionStaggerTime", targetAcquisitionStaggerTime)("IgnitionDelay", ignitionDelay);
}

void ColourBombComboExtraProxySO::Describe(engine::Fields& f) {
    // Without this call the six fields shared with the plain colour bomb would be missing from the
    // combo.
    ColourBombExtraProxySO::Describe(f);
    f("StaggeredTriggerSpacing", staggeredTriggerSpacing)("SpawnableTypes", spawnableTypes)("SpawnMessages", spawnMessages);
}

void InGameBoostExtraProxySO::Describe(engine::Fields& f) {
    f("FlipMode", flipMode)("EntityScaleViewDriver", entityScaleViewDriver)("TargetEntityCentre", targetEntityCentre);
}

// These members are private and have no setters, so their values come in through this method.
// Other code reads them through the passenger settings interface.
void PassengerEntityDamageExtraProxySO::Describe(engine::Fields& f) {
    f("DamageWidth", m_damageWidth)("DamageHeight", m_damageHeight)("TargetCentre", m_targetCentre);
    f("PassengerIdleAnimationSpecification", m_passengerIdleAnimation)("PassengerActivatedAnimation", m_passengerActivatedAnimation);
}

}  // namespace match3
