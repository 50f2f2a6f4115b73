#include "services/debug/debug_menu_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"

namespace debug {

static const engine::Registered<DebugMenuSettings> s_debugMenuSettings;

void DebugMenuSettings::Describe(engine::Fields& f) {
    f("PageTemplates", PageTemplates)("PageButtonTemplate", PageButtonTemplate);
    f("DebugConsoleTemplate", DebugConsoleTemplate)("DebugMenuTemplate", DebugMenuTemplate);
}

}  // namespace debug
