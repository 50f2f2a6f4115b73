#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "rules/account/lives/lives_settings.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/rewards/corner_rewards.h"
#include "rules/config/board_settings.h"
#include "rules/config/game_configuration_service.h"
#include "rules/config/level_data_override_service.h"
#include "rules/inventory/purchase_settings.h"
#include "rules/inventory/retry_with_boost_settings.h"
#include "services/content/cas_overrides.h"
#include "services/content/game_content_service.h"
#include "services/content/game_dlc_service.h"
#include "services/dlc/dlc_service.h"
#include "services/presentation/game_graphics_quality_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

static void CreateContentServices(Composition& c) {
    auto& remote = c.Get<settings::RemoteSettingsService>();
    c.Add<config::BoardLibrarySettingsProviderService>(c.Settings<config::BoardLibrarySettingsSO>("Settings/BoardLibrary"), remote);
    c.Keep<config::GameConfigurationService>();
    c.Keep<content::RemoteContentOverrides>(c.Register(c.Get<content::GameContentService>()).CAS(), remote);
}

static void CreateBoardInfoServices(Composition& c) {
    c.Add<board::BoardInfoService>(c.Get<config::BoardLibrarySettingsProviderService>(),
                                   c.Settings<board::GlobalBoardSettings>(board::GlobalBoardSettings::k_path),
                                   c.Get<content::GameContentService>().CAS());
    c.Add<board::PassedGoRewardsProviderService>(c.Settings<board::PassedGoRewardsDictionarySO>("Settings/PassedGoRewards"),
                                                 c.Get<config::GameConfigurationService>());
}

static void CreateGameDLCService(Composition& c) {
    auto& content = c.Get<content::GameContentService>();
    auto& downloads = c.Add<content::GameDLCService>(content, c.Get<dlc::DLCService>(), content.BuildInfoProvider(),
                                                     c.Get<settings::RemoteSettingsService>(), c.Engine().GetAssets());
    c.Get<settings::ConnectivityService>().OnNetworkReturned.Add(&downloads, &content::GameDLCService::OnReconnected);
}

static void CreateGraphicsQualityService(Composition& c) {
    auto& content = c.Get<content::GameContentService>();
    c.Add<presentation::GameGraphicsQualityService>(c.Engine(), content.CAS(), content.ClientQualityResolver(),
                                                    c.Get<settings::RemoteSettingsService>());
}

static void CreateSettingsProviders(Composition& c) {
    auto& remote = c.Get<settings::RemoteSettingsService>();
    c.Add<inventory::BoostPurchaseSettingsProviderService>(c.Settings<inventory::BoostPurchaseSettingsSO>("Settings/BoostPurchase"),
                                                           remote);
    c.Add<inventory::RetryWithBoostSettingsProviderService>(c.Settings<inventory::RetryWithBoostSettingsSO>("Settings/RetryWithBoost"),
                                                            remote);
    c.Keep<account::LivesSettingsProviderService>(c.Settings<account::LivesSettingsSO>("Settings/Lives"), remote);
    c.Keep<account::HeroModeSettingsProviderService>(c.Settings<account::HeroModeSettingsSO>("Settings/HeroMode"), remote);
    c.Add<board::JailRewardsSettingsProviderService>(c.Settings<board::RewardsSO>("Settings/JailRewards"), remote);
    c.Add<config::BoardSettingsProviderService>(c.Settings<config::BoardSettingsSO>("Settings/Board"), remote);
    c.Add<config::LevelDataOverrideService>(remote);
}

void CreateContentAndSettings(Composition& c) {
    CreateContentServices(c);
    CreateBoardInfoServices(c);
    c.Add<settings::GameConnectivityService>(c.Get<settings::ConnectivityService>());
    CreateGameDLCService(c);
    CreateGraphicsQualityService(c);
    CreateSettingsProviders(c);
}

}  // namespace bootstrap
