#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/account/game_account_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/conditions/callbacks/game_prerequisite_callback_service.h"
#include "game/conditions/prerequisite_package_provider_service.h"
#include "game/framework/game_message_service.h"
#include "game/match_scene/boosts/boost_unlocks.h"
#include "game/match_scene/match_game_diversion_counter.h"
#include "game/tutorial/game_ftue_service.h"
#include "game/world_ui/concepts/concept_introduction_monitor.h"
#include "kit/framework/scenes/game_transition_service.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "services/content/game_content_service.h"

namespace bootstrap {

static void CreateFlowSpies(Composition& c) {
    c.AppServices().GetService<framework::FlowSpyService>()->AddFlowSpy(c.Add<presentation::FlowSpyRepeater>());
}

static void CreatePrerequisiteCallbacks(Composition& c) {
    c.Add<conditions::GamePrerequisiteCallbackService>(c.Get<presentation::FlowSpyRepeater>(),
                                                       c.Keep<conditions::TapToContinueCallbackGenerator>(),
                                                       c.Get<framework::GameMessageService>());
    c.Register(c.Get<conditions::PrerequisitePackageProviderService>());
}

static void CreateCourses(Composition& c) {
    c.Add<tutorial::GameFTUEService>();
    c.Add<match_scene::MatchGameBoostUnlockService>(c.Get<content::GameContentService>().CAS(),
                                                    c.Get<conditions::GamePrerequisiteCallbackService>());
    c.Add<world_ui::InGameBoostIntroductionMonitor>(c.Get<account::GameAccountService>(),
                                                    c.Get<match_scene::MatchGameBoostUnlockService>());
}

// New players play some levels before they see the board.
static void CreateDiversions(Composition& c) {
    auto& accounts = c.Get<account::GameAccountService>();
    c.Add<match_scene::MatchGameDiversionCounter>(accounts, c.Get<account::MatchGameManagerService>());
    c.Add<framework::NextSceneProvider>(
        [&accounts]() -> engine::Maybe<foundation::IBufferedDataProvider> { return accounts.ActiveAccount().get(); });
}

static void FollowAccountChanges(Composition& c) {
    auto& accountChanged = c.Get<account::GameAccountService>().ActiveGameAccountChanged;
    accountChanged.Add(&c.Get<match_scene::MatchGameBoostUnlockService>(), &match_scene::MatchGameBoostUnlockService::OnGameAccountChanged);
}

void CreateTutorialServices(Composition& c) {
    CreateFlowSpies(c);
    CreatePrerequisiteCallbacks(c);
    CreateCourses(c);
    CreateDiversions(c);
    FollowAccountChanges(c);
}

}  // namespace bootstrap
