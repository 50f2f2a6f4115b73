#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "engine/app/engine.h"
#include "game/framework/account_preparation.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/match_game_diversion_counter.h"
#include "game/tutorial/augmentations/ftue_augmentation_factory.h"
#include "game/tutorial/augmentations/ftue_augmentation_flow_spy.h"
#include "game/tutorial/augmentations/ftue_augmentation_service.h"
#include "game/tutorial/game_ftue_service.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/world_ui/concepts/concept_introduction_monitor.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/conditions/callbacks/game_prerequisite_callback_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/config/game_configuration_service.h"
#include "rules/framework/game_message_service.h"
#include "rules/match_scene/boosts/boost_unlocks.h"
#include "services/content/game_content_service.h"

namespace bootstrap {

static void CreateFlowSpies(Composition& c) {
    auto& spies = *c.AppServices().GetService<framework::FlowSpyService>();
    spies.AddFlowSpy(c.Keep<tutorial::FTUEAugmentationFlowSpy>());
    spies.AddFlowSpy(c.Add<presentation::FlowSpyRepeater>());
}

static void CreateAugmentations(Composition& c) {
    auto& highlighting = c.Add<tutorial::GameHighlightingSystem>(c.Engine(), c.Get<content::GameContentService>().CAS());
    c.Keep<tutorial::FTUEAugmentationService>();
    c.Keep<tutorial::FTUEAugmentationFactory>(highlighting, c.Get<tutorial::FTUEAugmentationFlowSpy>(),
                                              c.Get<account::MatchGameManagerService>());
}

static void CreatePrerequisiteCallbacks(Composition& c) {
    c.Add<conditions::GamePrerequisiteCallbackService>(c.Get<presentation::FlowSpyRepeater>(),
                                                       c.Get<tutorial::GameHighlightingSystem>().TapToContinueService().CallbackGenerator(),
                                                       c.Get<framework::GameMessageService>());
    c.Register(c.Get<conditions::PrerequisitePackageProviderService>());
}

// The tutorial's courses. A run that skips the tutorial also gets a configuration in which it doesn't fix dice and cards.
static std::vector<std::string> ChooseCourses(Composition& c) {
    if (!c.Outside().skipsTutorial) return tutorial::FTUECourseDefinitions::FTUECourses();
    c.Get<config::GameConfigurationService>().AddOverride(
        {.Name = "SkipTutorial", .Strings = {{config::GameConfigurationStringEnum::FTUEVariation, "Skipped"}}});
    c.Get<config::FTUESettingsProviderService>().Init();
    return {};
}

static void CreateCourses(Composition& c) {
    const tutorial::GameFTUEServices services{
        .CAS = c.Get<content::GameContentService>().CAS(),
        .AugmentationService = c.Get<tutorial::FTUEAugmentationService>(),
        .AugmentationFactory = c.Get<tutorial::FTUEAugmentationFactory>(),
        .Masking = c.Get<tutorial::GameHighlightingSystem>().ScreenMaskingService(),
        .PrerequisiteCallbackService = c.Get<conditions::GamePrerequisiteCallbackService>(),
        .PrerequisitePackageProviderService = c.Get<conditions::PrerequisitePackageProviderService>(),
        .GameConfigurationService = c.Get<config::GameConfigurationService>(),
        .GameAccountService = c.Get<account::GameAccountService>(),
        .Clock = c.Engine().Clock(),
    };
    c.Add<tutorial::GameFTUEService>(services, ChooseCourses(c));
    c.Add<match_scene::MatchGameBoostUnlockService>(c.Get<content::GameContentService>().CAS(),
                                                    c.Get<conditions::GamePrerequisiteCallbackService>());
    auto& unlocks = c.Get<match_scene::MatchGameBoostUnlockService>();
    c.Add<world_ui::InGameBoostIntroductionMonitor>(c.Get<account::GameAccountService>(), unlocks);
    c.Add<world_ui::PreGameBoostIntroductionMonitor>(c.Get<account::GameAccountService>(), unlocks);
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
    accountChanged.Add(&c.Get<tutorial::GameFTUEService>(), &tutorial::GameFTUEService::OnGameAccountChanged);
    c.Get<account::AccountPreparation>().PreparedEvent.Add(&c.Get<tutorial::GameFTUEService>(), &tutorial::GameFTUEService::Init);
}

void CreateTutorialServices(Composition& c) {
    CreateFlowSpies(c);
    CreateAugmentations(c);
    CreatePrerequisiteCallbacks(c);
    CreateCourses(c);
    CreateDiversions(c);
    FollowAccountChanges(c);
}

}  // namespace bootstrap
