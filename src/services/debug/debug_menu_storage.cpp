#include "services/debug/debug_menu_storage.h"

#include "engine/app/preferences.h"
#include "engine/base/text.h"

namespace debug {

bool DebugMenuStorage::IsDebugPlayer(const engine::Preferences& preferences) {
    return engine::IsSameIgnoringCase(engine::Trim(preferences.GetText(k_storageKey)), "True");
}

void DebugMenuStorage::SetIsDebugPlayer(engine::Preferences& preferences, bool isDebugPlayer) {
    preferences.Set(k_storageKey, isDebugPlayer ? "True" : "False");
}

}  // namespace debug
