/*
 * Ties the movement settings to the data they are read from. Static objects register the asset and
 * specification types, and each Describe pairs a key with the member that holds its value. Nested
 * settings describe themselves in turn, so a change to one of them reaches every type that
 * contains it.
 */
#include "match3/dynamics/movement/dynamics_specification.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Nothing refers to these objects by name; constructing them at program start is their whole
// effect. The plain structs below aren't registered, being held by value inside other types.
static const engine::Registered<EntitySpeedSettings> s_speed;
static const engine::Registered<HealthBasedGravityFlowingSettingsProxy> s_healthBasedFlowing;
static const engine::Registered<GravityDynamicsSpecification> s_gravity;
static const engine::Registered<SensorDynamicsSpecification> s_sensor;
static const engine::Registered<LinearDynamicsSpecification> s_linear;
static const engine::Registered<StaticDynamicsSpecification> s_static;

void EntitySpeedSettings::Describe(engine::Fields& f) {
    // With the defaults, a steady acceleration of 64 takes 256 / 64 = 4 seconds from rest to the
    // maximum speed.
    f("InitialDelay", initialDelay)("InitialSpeed", initialSpeed)("Acceleration", acceleration)("MaximumSpeed", maximumSpeed);
}

void HealthBasedGravityFlowingSettingsOverride::Describe(engine::Fields& f) {
    f("HealthRemaining", healthRemaining)("AnimationName", animationName)("AnimationDuration", animationDuration);
}

void HealthBasedGravityFlowingSettingsProxy::Describe(engine::Fields& f) {
    // Each list has its own key, so one health value can have different animations for flowing,
    // landing and being landed on.
    f("FlowingAnimationOverrides", flowingAnimationOverrides)("LandingAnimationOverrides", landingAnimationOverrides);
    f("LandedOnAnimationOverrides", landedOnAnimationOverrides);
}

void GravityDynamicsSpecification::Describe(engine::Fields& f) {
    f("EntitySpeedSettings", entitySpeedSettings)("OneShotAnimationViewDriver", oneShotAnimationViewDriver);
    f("BaseAnimationViewDriver", baseAnimationViewDriver)("SpawningAnimationViewDriver", spawningAnimationViewDriver);
    // These drivers are optional members: one that isn't set differs from one that is set but
    // inactive.
    f("FlowingAnimationViewDriver", flowingAnimationViewDriver)("LandingAnimationViewDriver", landingAnimationViewDriver);
    f("LandedOnAnimationViewDriver", landedOnAnimationViewDriver)("GravityFlowingSettingsExtra", gravityFlowingSettingsExtra);
    f("InhibitingModifiers", inhibitingModifiers);
}

void LinearDynamicsSpecification::Describe(engine::Fields& f) {
    // The direction is an enumeration, hence the style by name.
    f("InitialDirection", initialDirection, engine::FieldStyle::ByName)("EntitySpeedSettings", entitySpeedSettings);
}

void StaticDynamicsSpecification::Describe(engine::Fields& f) { f("CascadePolicy", cascadePolicy, engine::FieldStyle::ByName); }

void GravitySpawnerSpecification::Describe(engine::Fields& f) {
    f("InitialSpeedOverride", initialSpeedOverride)("PredictionPrototype", predictionPrototype);
}

void EntityModifierSpecification::Describe(engine::Fields& f) { f("Modifiers", modifiers)("Receivers", receivers); }

}  // namespace match3
