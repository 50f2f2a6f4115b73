#include "services/debug/debug_menu_service.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/debug_menu_page.h"
#include "services/debug/debug_menu.h"
#include "services/debug/debug_menu_settings.h"
#include "services/debug/debug_menu_storage.h"
#include "services/settings/remote_settings_service.h"

namespace debug {

namespace {

void LogError(const std::string& message) { engine::WriteLog(engine::LogLevel::Error, message); }

void LogMissing(const char* what) {
    LogError(
        fmt::format("{0} was not provided to {1} constructor. This Constructor requires {0} to configure the Debug Menu System via OTA "
                    "Settings.",
                    what, "DebugMenuService"));
}

}  // namespace

DebugMenuService::DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings,
                                   engine::Maybe<settings::RemoteSettingsService> remoteSettingsService)
    : m_stage(stage), m_settings(std::move(settings)) {
    CreateMenu();
    if (!remoteSettingsService) {
        LogMissing("RemoteSettingsService");
        return;
    }
    remoteSettingsService->OnRemoteSettingsUpdated.Add(this, &DebugMenuService::OnRemoteSettingsUpdated);
    OnRemoteSettingsUpdated();
}

DebugMenuService::DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings,
                                   std::optional<DebugMenuOTASettings> remoteSettings)
    : m_stage(stage), m_settings(std::move(settings)) {
    if (remoteSettings) {
        m_remoteSettings = *remoteSettings;
    } else {
        LogMissing("DebugMenuOTASettings");
    }
    CreateMenu();
    UpdateConfigurationFromOTASettings();
}

// One that stands in the scene is left as it is.
void DebugMenuService::CreateMenu() {
    for (DebugMenu* present : m_stage.FindAll<DebugMenu>()) {
        if (present->Object().IsActiveInHierarchy()) m_debugMenu = present;
    }
    if (m_debugMenu) return;
    engine::SceneObject& menu = m_stage.Create(*m_settings->DebugMenuTemplate);
    m_debugMenu = menu.Find<DebugMenu>().Get();
    RebuildMenu();
    menu.SetActive(false);
    m_stage.KeepAcrossLoads(menu);
}

void DebugMenuService::RebuildMenu() {
    std::erase_if(m_dynamicPages, [](const auto& page) { return !page; });
    m_debugMenu->Init(*m_settings, m_dynamicPages);
}

void DebugMenuService::OnShowDebugMenu() { m_debugMenu->Show(); }

void DebugMenuService::CloseDebugMenu() { m_debugMenu->Close(); }

void DebugMenuService::OnHideDebug() {
    DebugMenuStorage::SetIsDebugPlayer(m_stage.GetEngine().GetPreferences(), false);
    if (m_debugMenu) m_debugMenu->Close();
}

void DebugMenuService::OnRemoteSettingsUpdated() {
    const auto service = foundation::ServiceManager::Get<settings::RemoteSettingsService>();
    if (!service) return LogError("Could not find RemoteSettingsService");
    const auto model = service->GetDataModelCopy<DebugMenuOTASettings>();
    if (!model) return;
    m_remoteSettings = *model;
    UpdateConfigurationFromOTASettings();
}

void DebugMenuService::UpdateConfigurationFromOTASettings() {
    if (!m_remoteSettings.enabled) OnHideDebug();
}

void DebugMenuService::AddDynamicDebugMenuPage(engine::Maybe<DebugMenuPage> page) {
    if (!page) return LogError("Failed to add dynamic debug page as the object provided was null");
    if (m_dynamicPages.Contains(*page)) {
        return LogError("Failed to add Debug page " + page->Object().Name() + ", as it is already in the list of dynamic pages");
    }
    m_dynamicPages.Add(*page);
    RebuildMenu();
}

void DebugMenuService::RemoveDynamicDebugMenuPage(engine::Maybe<DebugMenuPage> page) {
    if (!page) return LogError("Failed to remove dynamic debug page as the object provided was null");
    if (!m_dynamicPages.Remove(*page)) {
        return LogError("Failed to remove Debug page " + page->Object().Name() + ", as it isn't in the list of dynamic pages");
    }
    RebuildMenu();
}

void DebugMenuService::ClearDynamicDebugPages() {
    m_dynamicPages.clear();
    RebuildMenu();
}

}  // namespace debug
