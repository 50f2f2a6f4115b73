#include "app/bootstrap/remote_settings_data_models.h"

#include "game/notices/remote_settings_notices_data_model.h"
#include "game/notifications/notification_settings_models.h"
#include "game/support/rate_app_service_settings_model.h"
#include "game/sweepstakes/remote_promotional_play_settings.h"
#include "game/world_ui/post_match/post_match_ceremony_input_blocked_levels.h"
#include "rules/account/lives/lives_settings.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/account/shards/shard_settings.h"
#include "rules/board/rewards/board_complete_rewards.h"
#include "rules/board/rewards/corner_rewards.h"
#include "rules/board/rewards/deed_rewards.h"
#include "rules/config/board_settings.h"
#include "rules/config/ftue_settings.h"
#include "rules/config/game_version_service.h"
#include "rules/config/level_data_override_service.h"
#include "rules/experiments/experiments_settings_provider.h"
#include "rules/inventory/play_on_settings.h"
#include "rules/inventory/purchase_settings.h"
#include "rules/inventory/retry_with_boost_settings.h"
#include "rules/shop/adverts_settings_models.h"
#include "rules/shop/sales_settings_model.h"
#include "rules/shop/shop_settings_model.h"
#include "rules/social/mischief/mischief_social_feature_game_settings.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_game_settings.h"
#include "services/adverts/ad_service_settings_data_model.h"
#include "services/analytics/achievements_settings_data_model.h"
#include "services/analytics/analytics_settings_model.h"
#include "services/content/cas_overrides.h"
#include "services/debug/debug_menu_ota_settings.h"
#include "services/dlc/settings_models.h"
#include "services/presentation/graphics_quality_settings.h"
#include "services/profiling/profiling_settings_models.h"

namespace bootstrap {

settings::DataModelClasses RemoteSettingsDataModels::DataModels() {
    using Model = settings::DataModelClass;
    return {
        Model::Of<adverts::AdServiceSettingsDataModel>("Quorvel.Core.AdService.AdServiceSettingsDataModel"),
        Model::Of<inventory::BoostPurchaseSettingsModel>("Quorvel.Game.BoostPurchaseSettingsModel"),
        Model::Of<config::FTUESettingsDataModel>("Quorvel.Game.FTUESettingsDataModel"),
        Model::Of<content::CASOverrideDataModel>("Quorvel.Game.CASOverrideDataModel"),
        Model::Of<account::WinStreakServiceSettingsModel>("Quorvel.Game.WinStreak.WinStreakServiceSettingsModel"),
        Model::Of<shop::SalesSettingsModel>("Quorvel.Game.Sales.SalesSettingsModel"),
        Model::Of<profiling::PerformanceTrackerRemoteSettings>("Quorvel.Game.Profiling.Tracker.PerformanceTrackerRemoteSettings"),
        Model::Of<board::JailRewardsSettingsDataModel>("Quorvel.Game.JailRewards.JailRewardsSettingsDataModel"),
        Model::Of<board::BoardCompleteRewardsDataModel>("Quorvel.Game.BoardCompleteRewards.BoardCompleteRewardsDataModel"),
        Model::Of<board::GoSpinnerRewardsSettingsModel>("Quorvel.Game.World.GoSpinnerRewardsSettingsModel"),
        Model::Of<board::DeedCardCollectionRewardsDataModel>("Quorvel.Game.Services.DeedCardCollectionRewardsDataModel"),
        Model::Of<account::ShardSystemRemoteSettings>("Quorvel.Game.Services.ShardSystem.ShardSystemRemoteSettings"),
        Model::Of<account::HeroModeSettingsDataModel>("Quorvel.Game.HeroMode.HeroModeSettingsDataModel"),
        Model::Of<presentation::GraphicsQualityRemoteSettings>("Quorvel.Game.GraphicsQuality.Settings.GraphicsQualityRemoteSettings"),
        Model::Of<shop::AdvertsSettingsModel>("Quorvel.Game.Adverts.AdvertsSettingsModel"),
        Model::Of<shop::AdLotterySettingsModel>("Quorvel.Game.AdLottery.AdLotterySettingsModel"),
        Model::Of<social::MischiefSocialFeatureGameSettings>("Quorvel.Game.SocialFeature.Mischief.MischiefSocialFeatureGameSettings"),
        Model::Of<social::PosOrNegSocialFeatureGameSettings>(
            "Quorvel.Game.SocialFeature.PositiveOrNegative.PosOrNegSocialFeatureGameSettings"),
        Model::Of<config::LevelDataOverridesDataModel>("Quorvel.Game.LevelData.LevelDataOverridesDataModel"),
        Model::Of<shop::ShopSettingsModel>("Quorvel.Game.Shop.ShopSettingsModel"),
        Model::Of<account::MatchGameRewardsLevelVariantDataModel>("Quorvel.Game.Services.MatchGameRewardsLevelVariantDataModel"),
        Model::Of<config::VersionServiceSettingsModel>("Quorvel.Game.Services.Version.VersionServiceSettingsModel"),
        Model::Of<inventory::RetryWithBoostSettingsModel>("Quorvel.Game.Services.RetryWithBoost.RetryWithBoostSettingsModel"),
        Model::Of<support::RateAppServiceSettingsModel>("Quorvel.Game.Services.RateAppService.RateAppServiceSettingsModel"),
        Model::Of<account::LivesSettingsModel>("Quorvel.Game.Services.PlayerLives.LivesSettingsModel"),
        Model::Of<inventory::PlayOnSettingsDataModel>("Quorvel.Game.Services.PlayOn.PlayOnSettingsDataModel"),
        Model::Of<notifications::LocalNotificationConfigSettings>(
            "Quorvel.Game.Services.Notifications.RemoteSettings.LocalNotificationConfigSettings"),
        Model::Of<notifications::LocalNotificationServiceRemoteSettings>(
            "Quorvel.Game.Services.Notifications.RemoteSettings.LocalNotificationServiceRemoteSettings"),
        Model::Of<notices::RemoteSettingsNoticesDataModel>("Quorvel.Game.Services.Notices.RemoteSettingsNoticesDataModel"),
        Model::Of<experiments::ExperimentRemoteSettings>("Quorvel.Game.Services.Experiments.RemoteSettings.ExperimentRemoteSettings"),
        Model::Of<account::EndOfContentSettingsDataModel>("Quorvel.Game.Services.EndOfContent.EndOfContentSettingsDataModel"),
        Model::Of<config::BoardLibrarySettingsDataModel>("Quorvel.Game.Services.BoardSettings.BoardLibrarySettingsDataModel"),
        Model::Of<config::BoardSettingsDataModel>("Quorvel.Game.Services.BoardSettings.BoardSettingsDataModel"),
        Model::Of<sweepstakes::RemotePromotionalPlaySettings>("Quorvel.Game.Services.SweepStakes.RemotePromotionalPlaySettings"),
        Model::Of<world_ui::PostMatchCeremonyInputBlockedLevelsRemote>(
            "Quorvel.Game.Scene.World.PostMatchCeremony.PostMatchCeremonyInputBlockedLevelsRemote"),
        Model::Of<debug::DebugMenuOTASettings>("Quorvel.DebugMenuFramework.Settings.DebugMenuOTASettings"),
        Model::Of<dlc::DLCServiceSettingsModel>("Quorvel.Core.DLCService.DLCServiceSettingsModel"),
        Model::Of<dlc::GameContentManifestSettingsModel>("Quorvel.Core.DLCService.GameContentManifestSettingsModel"),
        Model::Of<dlc::OTAContentManifestSettingsModel>("Quorvel.Core.DLCService.OTAContentManifestSettingsModel"),
        Model::Of<analytics::AnalyticsSettingsModel>("Quorvel.Framework.Analytics.AnalyticsSettingsModel"),
        Model::Of<profiling::MemoryGraphingServiceOTASettings>("Quorvel.MemoryGraphing.MemoryGraphingServiceOTASettings"),
        Model::Of<analytics::AchievementsSettingsDataModel>("Quorvel.Achievements.AchievementsSettingsDataModel"),
    };
}

}  // namespace bootstrap
