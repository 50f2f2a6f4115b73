#pragma once

#include <memory>

#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// The settings of a special piece: its scenes, and what its kind needs besides.
struct EntitySpecialSpecification {
    EVDVector3Specification positionViewDriver;
    EVDVector3Specification scaleViewDriver;
    EVDAnimationSpecification fsmAnimationViewDriver;
    EVDLayerSpecification layerViewDriver;
    EntityViewAnimation spawningAnimation;
    EntityViewAnimation preGameBoostSpawningAnimation;
    EntityViewAnimation winStreakBoostSpawningAnimation;
    EntityViewAnimation idleAnimation;
    EntityViewAnimation activatingAnimation;
    EntityViewAnimation activatedAnimation;
    float activatedPlaceholderDuration = 0;  // seconds
    bool isVolatile = false;                 // goes off as soon as it is made
    engine::Shared<const ExtraProxySO> extra;
    engine::Shared<const ExtraProxySO> passengerEntityDamageSettings;

    void Describe(engine::Fields& f);
};

}  // namespace match3
