#include "kit/framework/roots/scene_mono.h"

#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_service.h"
#include "kit/framework/flow/flow_spy.h"
#include "kit/framework/roots/app_mono.h"

namespace framework {

engine::Ref<SceneMono> SceneMono::s_instance;
engine::Listeners<engine::Maybe<SceneMono>> SceneMono::SceneMonoChangedEvent;

FlowStack& SceneMono::GetFlowStack() { return m_flowService->Stack(); }

void SceneMono::OnCreated() {
    if (s_instance) {
        Discard();
        foundation::LogUtils::ErrorLog("New instance of SceneMono tried to register as static instance");
    }
    s_instance = this;
    Create();
    SceneMonoChangedEvent.RaiseEach("SceneMonoChangedEvent", this);
}

void SceneMono::Create() {
    m_flowService = GetLife().New<FlowService>();
    GetServiceManager().AddService(*m_flowService);
    AppMono::Service<FlowSpyService>()->RegisterWithFlowService(m_flowService);
}

void SceneMono::OnLateUpdate() {
    BaseMono::OnLateUpdate();
    if (const auto app = AppMono::Instance()) app->VeryLateUpdate();
    GetServiceManager().VeryLateUpdateServices();
}

void SceneMono::OnDestroyed() {
    if (Instance().Get() != this) return;
    if (const auto app = AppMono::Instance())
        app->GetServiceManager().GetService<FlowSpyService>()->DeregisterFromFlowService(m_flowService);
    s_instance = nullptr;
    SceneMonoChangedEvent.RaiseEach("SceneMonoChangedEvent", engine::Maybe<SceneMono>());
    GetLife().MarkDead();  // what belongs to the scene hears no events while the scene's other objects are destroyed
}

}  // namespace framework
