#include "app/bootstrap/deferred/deferred_content_services.h"

#include "kit/foundation/sequences/task_sequence.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_dlc_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

DeferredDLCService::DeferredDLCService(content::GameDLCService& gameDlcService)
    : DeferredStepService("deferred-dlc-service-init", "dlc-service-init", [&gameDlcService] { return gameDlcService.Initialize(); }) {}

std::unique_ptr<foundation::tasks::Sequence> DeferredContentEngineService::CreateSequence() {
    constexpr auto k_blocking = foundation::StepExecutionMode::Blocking;
    auto sequence = std::make_unique<foundation::tasks::Sequence>("deferred-content-engine-init", k_blocking);
    sequence->Add("content-engine-complete-init", k_blocking, [this] { return CompleteContentEngine(); });
    sequence->Add("remote-settings-engine-complete-init", k_blocking, [this] { return m_remoteSettings.CompleteInitialisation(); });
    return sequence;
}

engine::Task<> DeferredContentEngineService::CompleteContentEngine() {
    m_gmService.OnIdChanged.Remove(this, &DeferredContentEngineService::OnIdChanged);  // an earlier call may have added it
    m_gmService.OnIdChanged.Add(this, &DeferredContentEngineService::OnIdChanged);
    return m_contentEngine.CompleteInitialisation();
}

engine::Task<> DeferredContentEngineService::SwitchUser() {
    co_await m_contentEngine.SwitchUser();
    m_remoteSettings.RefreshSettingsFromContentEngine();
    UserSwitchedEvent.Raise();
}

}  // namespace bootstrap
