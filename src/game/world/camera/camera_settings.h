#pragma once

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/spline.h"
#include "engine/scene/component.h"
#include "game/world/camera/tween_specification.h"
#include "game/world/camera/world_camera.h"

namespace world {

class WorldCameraBoundsMono;

// The values that the camera takes on when the player's fingers get it.
class WorldCameraSettingsSO : public engine::Asset {
public:
    WorldCameraSettings CameraSettings;

    void Describe(engine::Fields& f) override;
};

// The flight to a group's buildings, unless their site has one of its own.
class BuildingFocusCameraTweenSettings : public engine::Asset {
public:
    world::TweenSpecification TweenSpecification;

    void Describe(engine::Fields& f) override { TweenSpecification.Describe(f); }
};

// How fast the camera flies back to the token: the longer the way, the faster.
class CameraSpeedSettings {
public:
    TweenSpecification& ApplyTweenRateSettingsBasedOnDistance(TweenSpecification& spec, const glm::vec3& currentPosition,
                                                              const glm::vec3& targetPosition) const;

    void Describe(engine::Fields& f);

private:
    float m_minimumFocusSpeed = 0;
    float m_maximumFocusSpeed = 0;
    // Squares of lengths. Ways up to `m_minimumDistanceBoundary` are flown at the minimum speed. Beyond it the speed grows, and
    // reaches its maximum when the square of the way is larger by `m_distanceBounds`.
    float m_distanceBounds = 1;
    float m_minimumDistanceBoundary = 0;
};

// How fast the camera comes down into a new city.
class CityIntroCameraSettings {
public:
    void ApplyTweenRateSettings(TweenSpecification& spec) const;

    void Describe(engine::Fields& f);

private:
    float m_rateParameter = 0;
    TweenRateMode m_rateMode = TweenRateMode::Rate;
};

// The view of the token: the camera stands on one closed path round the board and looks at another, as far along both as the token
// has come.
class FollowCameraSettings {
public:
    // The speeds are shares of the way that is left, per second. The angles begin slowly and speed up.
    float FollowPositionSpeed = 0;
    float FollowAngleFinalSpeed = 0;
    float CameraAngleStartingSpeed = 0;
    float CameraAngleSpeedIncrement = 1;
    engine::Spline CameraPositionPath;
    engine::Spline CameraLookPath;
    float CameraPositionPathOffset = 0;
    float CameraLookPathOffset = 0;

    float Radius() const;

    struct PlaceOnCircle {
        glm::vec3 position;
        float normalisedCircleProgress;  // from 0 at Go, clockwise seen from above
    };

    PlaceOnCircle GetPlayerPositionOnBoardAsCircle(const glm::vec3& playerPosition) const;
    // The view for a token at that place. The focus is the camera's own place.
    WorldCameraPosition GetCameraTransformSettings(const glm::vec3& playerPosition) const;

    void Describe(engine::Fields& f);

private:
    glm::vec3 m_boardCenter{0};
    engine::List<engine::Ref<engine::SceneObject>> m_boardCorners;
};

// A view of the board from each of its corners.
class FramingCameraSettings {
public:
    struct CornerSettings {
        engine::Ref<engine::SceneObject> Node;  // what the camera looks at
        float Yaw = 0;
        float Pitch = 0;
        float Distance = 0;

        void Describe(engine::Fields& f);
    };

    // The view from the corner that the token stands on or has passed last.
    WorldCameraPosition GetSettingsForCamera(const glm::vec3& playerPosition, const glm::vec3& playerForward) const;

    void Describe(engine::Fields& f);

private:
    float m_distanceEpsilon = 0;  // the square of a length
    engine::List<CornerSettings> m_cornerViewNodes;
    engine::List<engine::Ref<engine::SceneObject>> m_corners;  // the corner of each view, in the same order
};

// All that can be tuned about the world's camera.
class CameraSettingsMono : public engine::Component {
public:
    engine::Shared<WorldCameraSettingsSO> CameraInputSettings;
    engine::Ref<WorldCameraBoundsMono> MenuOrientationBoundaries;    // in force until the player first comes back to the idle board
    engine::Ref<WorldCameraBoundsMono> PlayerOrientationBoundaries;  // in force once the player has come back to the idle board
    engine::Shared<BuildingFocusCameraTweenSettings> DefaultBuildingTransitionSettings;
    world::CameraSpeedSettings CameraSpeedSettings;
    world::CityIntroCameraSettings CityIntroCameraSettings;
    world::FollowCameraSettings FollowCameraSettings;
    world::FramingCameraSettings FramingCameraSettings;

    // The shared flight from where the camera is back to its view of the token.
    TweenSpecification& FlightToPlayer(const WorldCamera& camera, const glm::vec3& playerPosition) const;

    void Describe(engine::Fields& f) override;
};

// Marks the object on which a scene's author tries the camera out. It does nothing in the game.
class WorldCameraTool : public engine::Component {};

}  // namespace world
