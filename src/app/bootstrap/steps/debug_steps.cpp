#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/build/build_data.h"
#include "services/debug/debug_menu_service.h"
#include "services/debug/debug_menu_settings.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

static void CreateDebugMenu(Composition& c) {
    engine::Stage& stage = c.Engine().GetStage();
    c.AddCore<debug::DebugMenuService>(stage, c.Settings<debug::DebugMenuSettings>("Settings/DebugMenu"),
                                       engine::Maybe(c.Get<settings::RemoteSettingsService>()), debug::DebugMenuService::ConsoleOptions());
    stage.KeepAcrossLoads(stage.Create(*c.Settings<engine::Template>("Debug/AccessButton")));
}

void CreateDebugServices(Composition& c) {
    if (c.Get<const foundation::BuildData>().GMEnvironment() == foundation::GameManagerEnvironment::Production) return;
    CreateDebugMenu(c);
}

}  // namespace bootstrap
