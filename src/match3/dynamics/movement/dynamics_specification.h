#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/movement/support.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// How fast pieces move, in seconds and cells. All that move alike share one asset.
class EntitySpeedSettings : public engine::Asset {
public:
    float initialDelay = 0;
    float initialSpeed = 0;
    float acceleration = 64;
    float maximumSpeed = 256;

    void Describe(engine::Fields& f) override;
};

// The animation that replaces the usual one while the piece has `healthRemaining` health left.
struct HealthBasedGravityFlowingSettingsOverride {
    int healthRemaining = 0;
    std::string animationName;
    float animationDuration = 0;  // seconds

    void Describe(engine::Fields& f);
};

// Lets a falling piece show how damaged it is.
class HealthBasedGravityFlowingSettingsProxy : public ExtraProxySO {
public:
    std::vector<HealthBasedGravityFlowingSettingsOverride> flowingAnimationOverrides;
    std::vector<HealthBasedGravityFlowingSettingsOverride> landingAnimationOverrides;  // the direction is added to these names
    std::vector<HealthBasedGravityFlowingSettingsOverride> landedOnAnimationOverrides;

    void Describe(engine::Fields& f) override;
};

// How an entity takes part in movement and support; the derived types are the kinds.
class DynamicsSpecification : public engine::Described {};

class GravityDynamicsSpecification : public DynamicsSpecification {
public:
    engine::Shared<const EntitySpeedSettings> entitySpeedSettings;
    // Shows the landings. They hide the base animation, and give way to all that happens to the piece.
    EVDAnimationSpecification oneShotAnimationViewDriver{{.active = false, .priority = 50}};
    EVDAnimationSpecification baseAnimationViewDriver;
    EVDAnimationSpecification spawningAnimationViewDriver;
    std::optional<EVDAnimationSpecification> flowingAnimationViewDriver;
    std::optional<EVDAnimationSpecification> landingAnimationViewDriver;  // its name lacks the direction, which is added
    std::optional<EVDAnimationSpecification> landedOnAnimationViewDriver;
    engine::Shared<const ExtraProxySO> gravityFlowingSettingsExtra;
    std::vector<std::string> inhibitingModifiers;

    void Describe(engine::Fields& f) override;
};

// The kind that notices what is under it, and falls through everything.
class SensorDynamicsSpecification : public DynamicsSpecification {};

class LinearDynamicsSpecification : public DynamicsSpecification {
public:
    Direction initialDirection = Direction::Down;
    engine::Shared<const EntitySpeedSettings> entitySpeedSettings;

    void Describe(engine::Fields& f) override;
};

class StaticDynamicsSpecification : public DynamicsSpecification {
public:
    GridLocationCascadePolicyEnum cascadePolicy = GridLocationCascadePolicyEnum::DenyCascades;

    void Describe(engine::Fields& f) override;
};

// The settings of a spawner that makes pieces fall in from above.
struct GravitySpawnerSpecification {
    engine::Shared<const EntitySpeedSettings> initialSpeedOverride;
    std::string predictionPrototype;  // the type whose speed tells where a new piece will rest

    void Describe(engine::Fields& f);
};

struct EntityModifierSpecification {
    std::vector<std::string> modifiers;  // modifiers that the entity gives to the others in its cell
    std::vector<std::string> receivers;  // modifiers that the entity takes from them

    void Describe(engine::Fields& f);
};

}  // namespace match3
