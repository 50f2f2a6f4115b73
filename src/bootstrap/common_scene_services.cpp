/*
 * Fills the bundle of services that a scene works with, from two sources: the scene gives its own
 * life and stage, and the app's service manager gives the rest, looked up by type. The app root
 * and its services must therefore be set up before a scene calls this.
 */
#include "bootstrap/common_scene_services.h"

#include "account/game_account_service.h"
#include "bootstrap/game_configuration_service.h"
#include "bootstrap/prerequisite_package_provider_service.h"
#include "bootstrap/time_service.h"
#include "engine/scene/scene_object.h"
#include "framework/roots/app_mono.h"
#include "framework/roots/scene_mono.h"
#include "framework/scenes/game_transition_service.h"
#include "framework/signals/signal_service.h"
#include "presentation/flow/flow_spy_repeater.h"
#include "presentation/texts/game_localisation_service.h"
#include "shop/game_ad_service.h"

namespace bootstrap {

void FillCommonSceneServices(framework::CommonSceneServices& s, framework::SceneMono& scene) {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    // Life and stage belong to this one scene, while the services below are shared with other
    // scenes, so state left in them outlasts a scene change.
    s.life = scene.GetLife();
    s.stage = scene.Object().GetStage();
    s.accountService = app.GetService<account::GameAccountService>();
    s.transitionService = app.GetService<framework::GameTransitionService>();
    s.nextSceneProvider = app.GetService<framework::NextSceneProvider>();
    s.signalProvider = app.GetService<framework::SignalService>();
    s.gameConfigurationService = app.GetService<GameConfigurationService>();
    s.prerequisitePackageProviderService = app.GetService<PrerequisitePackageProviderService>();
    s.localisationService = app.GetService<presentation::GameLocalisationService>();
    s.flowSpyRepeater = app.GetService<presentation::FlowSpyRepeater>();
    s.timeProvider = app.GetService<TimeService>();
    s.gameAdService = app.GetService<shop::GameAdService>();
}

}  // namespace bootstrap
