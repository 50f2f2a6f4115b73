#include "services/debug/debug_menu_access_button.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/ui/touch_receiver.h"
#include "services/debug/debug_menu_service.h"
#include "services/debug/debug_menu_storage.h"

namespace debug {

static const engine::Registered<DebugMenuAccessButton> s_debugMenuAccessButton;

void DebugMenuAccessButton::Describe(engine::Fields& f) {
    f("CanvasRaycaster", m_canvasRaycaster)("Canvas", m_canvas)("ShowDebugMenu", &DebugMenuAccessButton::ShowDebugMenu);
}

engine::Maybe<DebugMenuService> DebugMenuAccessButton::Service() {
    if (!m_debugMenuService) m_debugMenuService = foundation::ServiceManager::Get<DebugMenuService>().Get();
    return m_debugMenuService.Get();
}

void DebugMenuAccessButton::SetUsable(bool usable) {
    if (!m_canvasRaycaster || m_canvasRaycaster->IsEnabled() == usable) return;
    m_canvasRaycaster->SetEnabled(usable);
    if (m_canvas) m_canvas->SetEnabled(usable);
}

void DebugMenuAccessButton::OnUpdate() {
    const auto service = Service();
    if (service) SetUsable(service->RemoteSettings().enabled);
}

void DebugMenuAccessButton::ShowDebugMenu() {
    const auto service = Service();
    if (!service) return engine::WriteLog(engine::LogLevel::Error, "[DebugMenuAccessButton] Debug Menu Service is null");
    if (!service->RemoteSettings().enabled) return;
    if (DebugMenuStorage::IsDebugPlayer(GetEngine().GetPreferences())) service->OnShowDebugMenu();
    if (++m_numClicks < service->RemoteSettings().numClicksToOpen) return;
    service->OnShowDebugMenu();
    m_numClicks = 0;
}

}  // namespace debug
