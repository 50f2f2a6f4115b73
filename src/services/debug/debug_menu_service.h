#pragma once

#include <memory>
#include <optional>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "kit/debug/general/log_console.h"
#include "kit/foundation/service_manager.h"
#include "services/debug/debug_menu_ota_settings.h"

namespace engine {
class Stage;
}

namespace settings {
class RemoteSettingsService;
}

namespace debug {

class DebugMenu;
class DebugMenuPage;
class DebugMenuSettings;

// Keeps the testers' menu, whichever scene runs. The remote settings say who may open it.
class DebugMenuService : public foundation::IService, public engine::Living {
public:
    struct ConsoleOptions : LogConsole::Options {
        bool isDisabled = false;
    };

    DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings,
                     engine::Maybe<settings::RemoteSettingsService> remoteSettingsService, const ConsoleOptions& console);
    // Makes a menu with settings that stay, for a scene without the game's services.
    DebugMenuService(engine::Stage& stage, std::shared_ptr<DebugMenuSettings> settings, std::optional<DebugMenuOTASettings> remoteSettings,
                     const ConsoleOptions& console);

    const DebugMenuSettings& Settings() const { return *m_settings; }
    const DebugMenuOTASettings& RemoteSettings() const { return m_remoteSettings; }

    void OnShowDebugMenu();
    // Closes the menu after a page has done something which is to be seen in the game.
    void CloseDebugMenu();
    // Called when the menu is closed for good: the tester needs the password again.
    void OnHideDebug();

    bool ConsoleDisabled() const { return m_isConsoleDisabled; }
    void ShowConsole(bool show);

    // Add and remove pages that the menu doesn't know beforehand. What can't be done is logged.
    void AddDynamicDebugMenuPage(engine::Maybe<DebugMenuPage> page);
    void RemoveDynamicDebugMenuPage(engine::Maybe<DebugMenuPage> page);
    void ClearDynamicDebugPages();

private:
    void CreateConsole(const ConsoleOptions& options);
    void CreateMenu();
    void RebuildMenu();
    void OnRemoteSettingsUpdated();
    void UpdateConfigurationFromOTASettings();

    engine::Stage& m_stage;
    const std::shared_ptr<DebugMenuSettings> m_settings;
    const bool m_isConsoleDisabled;
    engine::Ref<LogConsole> m_console;
    engine::Ref<DebugMenu> m_debugMenu;
    DebugMenuOTASettings m_remoteSettings;
    engine::List<engine::Ref<DebugMenuPage>> m_dynamicPages;
};

}  // namespace debug
