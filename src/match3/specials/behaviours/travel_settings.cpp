#include "match3/specials/behaviours/travel_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<TargetBombTravelSettingsHandlerViewMono> s_handler;

void TravelSettings::Describe(engine::Fields& f) {
    f("PassiveOrbitingAnimationName", passiveOrbitingAnimationName)("ActiveOrbitingAnimationName", activeOrbitingAnimationName);
    f("OrbitingAnimationDuration", orbitingAnimationDuration)("TravelAnimationSpecification", travelAnimationSpecification);
    f("DestroyAnimationSpecification", destroyAnimationSpecification)("IdleAnimationSpecification", idleAnimationSpecification);
    f("LandingAnimationSpecification", landingAnimationSpecification);
    f("SpawningMessages", spawningMessages)("LandingMessages", landingMessages);
    f("InitialSpeed", initialSpeed)("MaxSpeed", maxSpeed)("AccelerationRate", accelerationRate);
    f("DetonationProximitySquared", detonationProximitySquared)("CurveSamplingInitialStepFactor", curveSamplingInitialStepFactor);
    f("CurveSamplingStepMin", curveSamplingStepMin)("MinHeight", minHeight)("MaxHeight", maxHeight);
    f("HeightCurve", heightCurve)("ScaleCurve", scaleCurve)("MinScale", minScale)("MaxScale", maxScale);
    f("HeightInterpolationFactor", heightInterpolationFactor)("HeightToPositionMultiplier", heightToPositionMultiplier);
    f("EnableShadow", enableShadow)("RetargetingCooldown", retargetingCooldown);
    f("RetargetingAccelerationRate", retargetingAccelerationRate)("RetargetingMaxSpeed", retargetingMaxSpeed);
    f("LandingAccelerationRate", landingAccelerationRate)("LandingMaxSpeed", landingMaxSpeed)("LandingDistance", landingDistance);
    f("SpawnOffsetCeremonyDuration", spawnOffsetCeremonyDuration)("SpawnOffsetCeremonyScale", spawnOffsetCeremonyScale);
    f("TiltMaxAngle", tiltMaxAngle)("TiltSpeed", tiltSpeed);
}

const TravelSettings& ITravelSettingsHandler::Of(const IEntity& entity) {
    static const TravelSettings s_usual;
    const Maybe<IEntityView> view = TryGetMainView(entity);
    const Maybe<ITravelSettingsHandler> handler = view ? view->TryGet<ITravelSettingsHandler>() : Maybe<ITravelSettingsHandler>();
    return handler ? handler->Settings() : s_usual;
}

}  // namespace match3
