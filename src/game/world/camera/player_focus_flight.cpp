/*
 * Flies the camera to its view of the token and then keeps hold of it. Fly reads the token's place
 * once, bids for the camera through the tween module and waits out two tweens; GiveCameraBack
 * withdraws the bid.
 */
#include "game/world/camera/player_focus_flight.h"

#include "engine/base/waits.h"
#include "game/framework/world_scene_services.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"

namespace world {

engine::Task<> PlayerFocusFlight::Fly(WorldSceneServices& services, float seconds) {
    const glm::vec3 token = services.worldPlayerProvider->CameraFocusPosition();
    const WorldCameraPosition end = services.cameraSettingsProvider->FollowCameraSettings.GetCameraTransformSettings(token);
    // This is a copy, because the template is shared: setting the rate on the reference would
    // change it for its other users.
    TweenSpecification flight = WorldCameraUtils::GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum::PlayerFocus);
    flight.RateMode = TweenRateMode::Duration;
    flight.RateParameter = seconds;
    m_module.SetTweenRoundBoard(services.cameraService->WorldCamera(), end, flight);
    services.cameraService->ControlArbitrator().AddContestant(m_contestant);
    co_await TweenEnd();

    // The picture stays the same, but the camera's focus moves to the camera itself, where the module that follows the token has
    // it.
    flight.Set(end);
    // The mode is still Duration, so this means zero seconds.
    flight.RateParameter = 0;
    m_module.SetTween(flight);
    co_await TweenEnd();
}

void PlayerFocusFlight::GiveCameraBack(const WorldSceneServices& services) {
    services.cameraService->ControlArbitrator().RemoveContestant(m_contestant);
}

engine::Task<> PlayerFocusFlight::TweenEnd() {
    // Asks only after a frame has passed, so even a tween of zero seconds takes at least one.
    do {
        co_await engine::NextFrame();
    } while (!m_module.Completed());
}

}  // namespace world
