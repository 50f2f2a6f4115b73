#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "app/qa/autoplay/autoplay_controller.h"
#include "app/stand_in_world.h"
#include "engine/app/folders.h"
#include "kit/debug/secret_input/secret_input_service.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/build/plugin_manager.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/files/one_step_change.h"
#include "kit/foundation/files/pass_phrase.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/net_active_time.h"

namespace bootstrap {

static void StartNetActiveTime(Composition& c) {
    engine::Engine& engine = c.Engine();
    c.Add<framework::NetActiveTimeSinceStartupProvider>(engine.Clock(), framework::NetActiveTimeSinceStartupSave(engine.GetPreferences()))
        .Start(engine.Time().UnscaledNow());
}

static void CreatePluginManager(Composition& c) {
    auto& plugins = c.Keep<foundation::PluginManager>(c.Engine().Clock());
    plugins.Initialise(foundation::PluginCategory::Social);
    plugins.Initialise(foundation::PluginCategory::Analytics);
}

static void CreateFileSystems(Composition& c) {
    engine::Engine& engine = c.Engine();
    auto& files = c.Keep<foundation::BrisaFSPersistentData>(engine.GetFolders(), foundation::BuildPassPhrase(), engine.Clock());
    foundation::UndoUnfinishedChange(files.Unencrypted());
    c.Keep<foundation::EngineResourceLoader>(engine.GetAssets());
}

static void HoldBuildData(Composition& c) {
    c.Provide(*c.Keep<std::shared_ptr<const foundation::BuildData>>(foundation::Build::Data(c.Engine().GetAssets())));
}

void CreateFoundations(Composition& c) {
    if constexpr (k_hasStandIns) qa::ZelkAutoplayControllerImplementation::TryStartAutomatedTesting(c.Engine());
    HoldBuildData(c);
    StartNetActiveTime(c);
    c.Add<framework::SignalService>();
    CreatePluginManager(c);
    CreateFileSystems(c);
    c.Add<debug::SecretInputService>(c.Engine()).SetInputPanelAllowed(true);
}

}  // namespace bootstrap
