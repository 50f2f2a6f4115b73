#include "services/debug/debug_menu_ota_settings.h"

#include "engine/data/fields.h"

namespace debug {

void DebugMenuOTASettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("enabled", enabled)("passwordRequired", passwordRequired)("password", password);
    f("numClicksToOpen", numClicksToOpen)("autoStartConsoleOnDevice", autoStartConsoleOnDevice);
}

}  // namespace debug
