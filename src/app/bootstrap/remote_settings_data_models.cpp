#include "app/bootstrap/remote_settings_data_models.h"

#include "game/account/lives/lives_settings.h"
#include "game/account/progress/end_of_content_service.h"
#include "game/account/progress/hero_mode_service.h"
#include "game/account/progress/win_streak_service.h"
#include "game/account/rewards/match_game_rewards.h"
#include "game/config/board_settings.h"
#include "game/config/ftue_settings.h"
#include "game/config/game_version_service.h"
#include "game/config/level_data_override_service.h"
#include "game/experiments/experiments_settings_provider.h"
#include "game/inventory/retry_with_boost_settings.h"
#include "services/dlc/settings_models.h"
#include "services/presentation/graphics_quality_settings.h"

namespace bootstrap {

settings::DataModelClasses RemoteSettingsDataModels::DataModels() {
    using Model = settings::DataModelClass;
    return {
        Model::Of<config::FTUESettingsDataModel>("Quorvel.Game.FTUESettingsDataModel"),
        Model::Of<account::WinStreakServiceSettingsModel>("Quorvel.Game.WinStreak.WinStreakServiceSettingsModel"),
        Model::Of<account::HeroModeSettingsDataModel>("Quorvel.Game.HeroMode.HeroModeSettingsDataModel"),
        Model::Of<presentation::GraphicsQualityRemoteSettings>("Quorvel.Game.GraphicsQuality.Settings.GraphicsQualityRemoteSettings"),
        Model::Of<config::LevelDataOverridesDataModel>("Quorvel.Game.LevelData.LevelDataOverridesDataModel"),
        Model::Of<account::MatchGameRewardsLevelVariantDataModel>("Quorvel.Game.Services.MatchGameRewardsLevelVariantDataModel"),
        Model::Of<config::VersionServiceSettingsModel>("Quorvel.Game.Services.Version.VersionServiceSettingsModel"),
        Model::Of<inventory::RetryWithBoostSettingsModel>("Quorvel.Game.Services.RetryWithBoost.RetryWithBoostSettingsModel"),
        Model::Of<account::LivesSettingsModel>("Quorvel.Game.Services.PlayerLives.LivesSettingsModel"),
        Model::Of<experiments::ExperimentRemoteSettings>("Quorvel.Game.Services.Experiments.RemoteSettings.ExperimentRemoteSettings"),
        Model::Of<account::EndOfContentSettingsDataModel>("Quorvel.Game.Services.EndOfContent.EndOfContentSettingsDataModel"),
        Model::Of<config::BoardLibrarySettingsDataModel>("Quorvel.Game.Services.BoardSettings.BoardLibrarySettingsDataModel"),
        Model::Of<config::BoardSettingsDataModel>("Quorvel.Game.Services.BoardSettings.BoardSettingsDataModel"),
        Model::Of<dlc::DLCServiceSettingsModel>("Quorvel.Core.DLCService.DLCServiceSettingsModel"),
        Model::Of<dlc::GameContentManifestSettingsModel>("Quorvel.Core.DLCService.GameContentManifestSettingsModel"),
    };
}

}  // namespace bootstrap
