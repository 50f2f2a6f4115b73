#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/account/game_account_service.h"
#include "game/account/lives/infinite_lives_sprite_atlas_override.h"
#include "game/account/progress/game_achievements_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/conditions/prerequisite_package_provider_service.h"
#include "game/config/game_configuration_service.h"
#include "game/config/game_feature_registry_service.h"
#include "game/events/game_brisa_event_service.h"
#include "game/framework/redirection_service.h"
#include "game/inventory/play_on_service.h"
#include "game/shop/game_ad_service.h"
#include "game/theming/theming_service.h"
#include "kit/framework/widgets/notifications.h"
#include "services/analytics/achievements_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

static void RegisterSpriteOverrides(Composition& c) {
    using Atlas = presentation::InventoryItemSpriteAtlas;
    Atlas& atlas = *c.Keep<std::shared_ptr<Atlas>>(c.Settings<Atlas>("Icons/InventoryItems"));
    atlas.RegisterSpriteOverride(c.Keep<account::InfiniteLivesSpriteAtlasOverride>(atlas));
}

static void CreatePlayOnService(Composition& c) {
    auto& settings = c.Add<inventory::PlayOnTransactionSettingsProvider>(c.Settings<inventory::PlayOnServiceSettingsSO>("Settings/PlayOn"),
                                                                         c.Get<settings::RemoteSettingsService>());
    c.Add<inventory::PlayOnService>(c.Get<account::GameAccountService>(), c.Get<shop::GameAdService>(),
                                    c.Get<config::GameConfigurationService>(), c.Get<conditions::PrerequisitePackageProviderService>(),
                                    settings);
}

static void CreateGameAchievements(Composition& c) {
    auto& achievements = c.Add<account::GameAchievementsService>(
        c.Get<analytics::IAchievementsService>(), c.Settings<account::GameAchievementServiceSettingsSO>("Settings/Achievements"),
        c.Get<account::MatchGameManagerService>(), c.Get<account::GameAccountService>());
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(achievements);
    achievements.Initialise();
}

static void CreateThemingService(Composition& c) {
    c.Add<theming::ThemingService>(engine::List<const theming::IThemingProvider*>{
        &c.Keep<theming::EmbeddedThemingProvider>(c.Settings<theming::EmbeddedThemesSettingsSO>("Settings/Themes"),
                                                  c.Get<content::GameContentService>().CAS()),
        &c.Keep<theming::EventBasedThemingProvider>(c.Get<events::GameBrisaEventService>()),
    });
}

void CreateLateServices(Composition& c) {
    c.Register(c.Get<framework::NotificationEvaluatorProviderService>());
    c.Add<framework::RedirectionService>();
    RegisterSpriteOverrides(c);
    CreatePlayOnService(c);
    CreateGameAchievements(c);
    CreateThemingService(c);
}

}  // namespace bootstrap
