#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/curve.h"
#include "match3/dynamics/movement/support.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// How entities of a type end: what is played when they are destroyed, and how they fly to a counter when collected.
// Durations in seconds, offsets in cells.
struct LifecycleSpecification {
    EVDVector3Specification entityClaimPositionViewDriver;
    EVDAnimationSpecification entityClaimInitialAnimationViewDriver;
    EVDAnimationSpecification entityIndirectClaimInitialAnimationViewDriver;
    EVDAnimationSpecification entityClaimTravelAnimationViewDriver;
    EntityViewAnimation entityClaimEndTravelAnimation;
    EVDAnimationSpecification entityUnlimitedDamageClaimAnimationViewDriver;
    EVDFloatSpecification entityClaimAngleViewDriver;
    EVDLayerSpecification entityClaimLayerViewDriver;
    EVDVector3Specification entityClaimScaleViewDriver;
    float entityClaimInitialDuration = 0;
    float entityClaimStaggerTime = 0;
    NumberVector2 entityClaimStartPositionOffset{};
    float entityClaimTravelBaseDuration = 0;
    float entityClaimTravelAdditionalStaggerDuration = 0;
    float entityClaimTravelAdditionalDistanceDuration = 0;  // seconds for each cell of the way
    float detachmentDeadline = 0;
    NumberVector2 entityClaimTravelControlPointOffset{};
    bool entityClaimTravelControlPointMirrorTarget = false;
    bool causesDamageOnRemoval = false;
    bool useSpawnedObjectiveClaimDelegate = false;
    bool isPermanent = false;
    EVDVector3Specification entityMergePositionViewDriver;
    EVDVector3Specification entityMergeScaleViewDriver;
    EVDAnimationSpecification defaultDestructionAnimationViewDriver;
    EVDAnimationSpecification entityColourBombTargetClaimAnimationViewDriver;
    EVDAnimationSpecification entityColourBombTargetDestructionAnimationViewDriver;
    EVDAnimationSpecification entityInGameBoostDestructionAnimationViewDriver;
    EVDAnimationSpecification entityColourBombComboTargetDestructionAnimationViewDriver;
    bool useEntityClaimEaseFunction = false;
    bool useEntityClaimScaleFunction = false;
    engine::Curve entityClaimEaseFunction;
    engine::Curve entityClaimScaleFunction;  // without keys the scale stays 1

    void Describe(engine::Fields& f);
};

// With several points left a picture has several stages; its animations are named after the points that are left. Either
// one driver plays the change to a stage and then its idle animation, or the idle animation has a driver of its own.
class HealthStagedAnimationSpecification : public engine::Asset {
public:
    EVDAnimationSpecification animationSpecification;
    std::optional<EVDAnimationSpecification> idleAnimationSpecification;
    std::vector<float> transitionDurations;  // seconds, the first one for the change to one point left
    // A hit of unlimited damage skips the animations that are listed below, but not the calls of these functions in their events.
    std::vector<std::string> validAnimationEventFunctions;
    struct UnlimitedDamageOverride {
        int healthRemaining = 0;
        std::string overriddenAnimationStateName;

        void Describe(engine::Fields& f);
    };
    std::vector<UnlimitedDamageOverride> unlimitedDamageAnimationOverrides;

    void Describe(engine::Fields& f) override;
};

struct SpawnEntitySpecification {
    std::string id;
    bool spawnRelativeToEntity = true;
    NumberVector2 spawnPosition{};

    void Describe(engine::Fields& f);
};

// What happens when an entity's points run out.
class HealthDepletionSpecification : public engine::Asset {
public:
    EVDAnimationSpecification animationSpecification;
    float animationClipDuration = 0;
    EVDAnimationSpecification unlimitedDamageAnimationSpecification;
    float detachmentDeadline = 0.25f;
    bool endLifecycleOnDepletion = true;
    bool changeDynamicsCascadePolicyOnDepletion = true;
    GridLocationCascadePolicyEnum depletionCascadePolicy = GridLocationCascadePolicyEnum::NoPolicy;
    std::vector<SpawnEntitySpecification> spawnEntities;

    void Describe(engine::Fields& f) override;
};

class HealthSpecification : public engine::Asset {
public:
    int initial = 0;
    int maximum = 0;
    bool allowRollover = false;
    engine::Shared<const HealthSpecification> parent;
    engine::Shared<const HealthStagedAnimationSpecification> viewDelegate;
    engine::Shared<const HealthDepletionSpecification> depletionDelegate;

    void Describe(engine::Fields& f) override;
};

struct HealthModuleSpecification {
    std::vector<std::shared_ptr<const HealthSpecification>> healths;

    void Describe(engine::Fields& f);
};

}  // namespace match3
