#include "kit/framework/roots/base_mono.h"

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/scene/scene_object.h"

namespace framework {

void BaseMono::OnUpdate() {
    m_serviceManager.UpdateServices();
    m_serviceManager.CheckScheduledUpdateServices(GetEngine().Clock().UtcNow());
}

void BaseMono::OnAppPaused(bool paused) { paused ? m_serviceManager.AppPausedServices() : m_serviceManager.AppResumedServices(); }

void BaseMono::OnAppFocused(bool focused) { focused ? m_serviceManager.AppGainedFocusServices() : m_serviceManager.AppLostFocusServices(); }

void BaseMono::OnAppQuit() {
    m_isAppQuitting = true;
    m_serviceManager.AppQuitServices();
}

void BaseMono::Discard() {
    SetEnabled(false);
    Object().Destroy();
}

}  // namespace framework
