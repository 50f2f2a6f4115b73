#pragma once

#include <string>
#include <vector>

#include "engine/base/curve.h"
#include "engine/scene/component.h"
#include "match3/core/basics/base.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class IEntity;

// How pieces fly that are aimed at others. Speeds in cells a second, distances in cells, durations in seconds.
struct TravelSettings {
    std::string passiveOrbitingAnimationName;
    std::string activeOrbitingAnimationName;
    float orbitingAnimationDuration = 1;
    EVDAnimationSpecification travelAnimationSpecification;
    EVDAnimationSpecification destroyAnimationSpecification;
    EVDAnimationSpecification idleAnimationSpecification;
    EVDAnimationSpecification landingAnimationSpecification;
    std::vector<std::string> spawningMessages;
    std::vector<std::string> landingMessages;

    float initialSpeed = 2;
    float maxSpeed = 4;
    float accelerationRate = 1.8f;
    float detonationProximitySquared = 0.001f;
    // The curve is sampled in steps. The first step is the way's length times this factor; none is smaller than the minimum.
    float curveSamplingInitialStepFactor = 0.0005f;
    float curveSamplingStepMin = 0.0005f;

    float minHeight = 0;
    float maxHeight = 1;
    engine::Curve heightCurve;  // the piece's height over the whole way
    engine::Curve scaleCurve = engine::Curve::Constant(1);
    float minScale = 1;
    float maxScale = 1.5f;
    float heightInterpolationFactor = 0.1f;
    float heightToPositionMultiplier = 0;
    bool enableShadow = true;

    float retargetingCooldown = 0.7f;
    float retargetingAccelerationRate = 1.8f;
    float retargetingMaxSpeed = 4;
    float landingAccelerationRate = 1.8f;
    float landingMaxSpeed = 4;
    float landingDistance = 2;
    float spawnOffsetCeremonyDuration = 0.5f;
    float spawnOffsetCeremonyScale = 1;
    float tiltMaxAngle = 23;  // degrees
    float tiltSpeed = 40;     // degrees a second

    void Describe(engine::Fields& f);
};

// A component of views whose entities send others flying.
class ITravelSettingsHandler {
public:
    virtual ~ITravelSettingsHandler() = default;
    virtual const TravelSettings& Settings() const = 0;

    // The view's settings, or the usual ones where it says nothing, as in matches without a picture.
    static const TravelSettings& Of(const IEntity& entity);
};

class TargetBombTravelSettingsHandlerViewMono : public engine::Component, public ITravelSettingsHandler {
public:
    const TravelSettings& Settings() const override { return m_settings; }
    void Describe(engine::Fields& f) override { m_settings.Describe(f); }

private:
    TravelSettings m_settings;
};

}  // namespace match3
