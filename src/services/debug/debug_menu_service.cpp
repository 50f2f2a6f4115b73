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

template <class T>
engine::Maybe<T> FindActive(const engine::Stage& stage) {
    const auto present = stage.FindAll<T>();
    const auto found = std::ranges::find_if(present, [](const T* each) { return each->Object().IsActiveInHierarchy(); });
    return found == present.end() ? nullptr : *found;
}

}  // namespace

DebugMenuService::DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings,
                                   engine::Maybe<settings::RemoteSettingsService> remoteSettingsService, const ConsoleOptions& console)
    : m_stage(stage), m_settings(std::move(settings)), m_isConsoleDisabled(console.isDisabled) {
    CreateConsole(console);
    CreateMenu();
    if (!remoteSettingsService) {
        LogMissing("RemoteSettingsService");
        return;
    }
    remoteSettingsService->OnRemoteSettingsUpdated.Add(this, &DebugMenuService::OnRemoteSettingsUpdated);
    OnRemoteSettingsUpdated();
}

DebugMenuService::DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings,
                                   std::optional<DebugMenuOTASettings> remoteSettings, const ConsoleOptions& console)
    : m_stage(stage), m_settings(std::move(settings)), m_isConsoleDisabled(console.isDisabled) {
    if (remoteSettings) {
        m_remoteSettings = *remoteSettings;
    } else {
        LogMissing("DebugMenuOTASettings");
    }
    CreateConsole(console);
    CreateMenu();
    UpdateConfigurationFromOTASettings();
}

void DebugMenuService::CreateConsole(const ConsoleOptions& options) {
    if (m_isConsoleDisabled) return;
    m_console = FindActive<LogConsole>(m_stage).Get();
    if (!m_console) m_console = m_stage.Create(*m_settings->DebugConsoleTemplate).Find<LogConsole>().Get();
    m_console->Object().SetActive(false);
    m_console->Initialise(options);
    m_stage.KeepAcrossLoads(m_console->Object());
}

void DebugMenuService::ShowConsole(bool show) {
    if (!m_isConsoleDisabled && m_console) m_console->Object().SetActive(show);
}

// Makes the menu, unless the scene has one already.
void DebugMenuService::CreateMenu() {
    m_debugMenu = FindActive<DebugMenu>(m_stage).Get();
    if (m_debugMenu) return;
    engine::SceneObject& menu = m_stage.Create(*m_settings->DebugMenuTemplate);
    m_debugMenu = menu.Find<DebugMenu>().Get();
    m_debugMenu->InitWhenNeeded([this] { RebuildMenu(); });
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
    ShowConsole(false);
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
    if (!m_remoteSettings.enabled) {
        OnHideDebug();
    } else if (m_remoteSettings.autoStartConsoleOnDevice) {
        ShowConsole(true);
    }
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
