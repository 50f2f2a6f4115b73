#pragma once

#include "game/framework/common_scene_services.h"
#include "game/framework/hud_types.h"
#include "game/framework/shop_scene_services.h"

namespace account {
class BoardRewardCardDeckService;
class EndOfContentService;
class HeroModeService;
class MatchGameManagerService;
class PlayerLivesService;
class RewardMutatorService;
}  // namespace account

namespace analytics {
class GameAnalyticsService;
class SessionTrackerService;
}  // namespace analytics

namespace board {
class BoardCompleteRewardsProviderService;
class BoardInfoService;
class BoardService;
class ChanceCardService;
class DeedCardCollectionRewardsProviderService;
class FreeParkingService;
class GoSpinnerRewardsProviderService;
class JailRewardsSettingsProviderService;
class NumDiceProviderService;
class RailwayCardsService;
class TileInteractionListenerService;
class TreasureCrateCardService;
}  // namespace board

namespace compliance {
class PlayerDataDeletionService;
}

namespace config {
class FTUESettingsProviderService;
class GameFeatureRegistryService;
class GameVersionService;
}  // namespace config

namespace deep_links {
class DeepLinkingService;
}

namespace dlc {
class GamePerformanceContextService;
}

namespace events {
class GameBrisaEventService;
class RewardTrackEventService;
}  // namespace events

namespace framework {
class NetActiveTimeSinceStartupProvider;
class NotificationEvaluatorProviderService;
class RedirectionService;
}  // namespace framework

namespace haptics {
class GameHapticsService;
}

namespace inventory {
class BoostPurchaseSettingsProviderService;
}

namespace match3 {
class IObjectiveTypeRegister;
}

namespace match_scene {
class MatchGameBoostUnlockService;
}

namespace presentation {
class AnimationFSMMono;
class GameAudioService;
class GameInputManager;
}  // namespace presentation

namespace settings {
class RemoteSettingsService;
}

namespace shop {
class AdLotteryService;
}

namespace social {
class AvatarProviderService;
class PlayerNameProviderService;
class PlayerProfileService;
class MatchmakingTradeService;
class MischiefSocialFeatureService;
class PosOrNegSocialFeatureService;
class TradeService;
}  // namespace social

namespace support {
class SupportService;
}

namespace world_ui {
class InGameBoostIntroductionMonitor;
class PreGameBoostIntroductionMonitor;
class PostMatchCeremonyInputBlockedLevels;
class RateAppService;
}  // namespace world_ui

namespace world {

class BoardTokenSelectionService;
class BuildingMarkerService;
class BuildingSpatialPositionManager;
class CameraSettingsMono;
class CityManagerService;
class IMovingOpponents;
class IOpponentEncounters;
class IWorldRoutes;
class MischiefSocialFeatureBoardService;
class RailwayService;
class TileAttachmentSystem;
class WorldCameraService;
class WorldLightingService;
class WorldPlayerProvider;
class WorldTrafficService;

// What the flow states and views of the board's scene work with; the scene's root fills it. Services are only named here, so this header
// includes none of theirs. Nearly every screen of the board sees it, and so is compiled anew for a new member.
struct WorldSceneServices : framework::BaseSceneServices<framework::WorldHUDTypes, shop::IShopSceneServices> {
    // Flow and presentation
    engine::Maybe<IWorldRoutes> routes;
    engine::Maybe<presentation::GameAudioService> audioService;
    engine::Maybe<haptics::GameHapticsService> hapticsService;
    engine::Maybe<framework::NotificationEvaluatorProviderService> notificationEvaluators;
    engine::Maybe<presentation::AnimationFSMMono> newBoardTransition;  // covers the way to another board

    // Camera and input
    engine::Maybe<WorldCameraService> cameraService;
    engine::Maybe<const CameraSettingsMono> cameraSettingsProvider;
    engine::Maybe<const WorldPlayerProvider> worldPlayerProvider;
    engine::Maybe<presentation::GameInputManager> inputManager;

    // The board
    engine::Maybe<board::BoardService> boardService;
    engine::Maybe<board::BoardInfoService> boardInfoService;
    engine::Maybe<board::TileInteractionListenerService> tileInteractionListenerService;
    engine::Maybe<board::NumDiceProviderService> numDiceProviderService;
    engine::Maybe<board::FreeParkingService> freeParkingService;
    engine::Maybe<board::ChanceCardService> chanceCardService;
    engine::Maybe<board::TreasureCrateCardService> treasureCrateCardService;
    engine::Maybe<board::RailwayCardsService> railwayCardsService;
    engine::Maybe<BoardTokenSelectionService> boardTokenSelectionService;
    engine::Maybe<TileAttachmentSystem> tileAttachmentSystem;
    engine::Maybe<IOpponentEncounters> opponentEncounters;
    engine::Maybe<IMovingOpponents> movingOpponents;

    // The city
    engine::Maybe<CityManagerService> cityManagerService;
    engine::Maybe<BuildingMarkerService> buildingMarkerService;
    engine::Maybe<BuildingSpatialPositionManager> buildingSpatialPositionManager;
    engine::Maybe<WorldTrafficService> worldTrafficService;
    engine::Maybe<WorldLightingService> lightingService;
    engine::Maybe<RailwayService> railwayService;

    // Rewards and items
    engine::Maybe<board::DeedCardCollectionRewardsProviderService> deedCardCollectionRewardsProviderService;
    engine::Maybe<board::BoardCompleteRewardsProviderService> boardCompleteRewardsProviderService;
    engine::Maybe<board::GoSpinnerRewardsProviderService> goSpinnerRewardsProviderService;
    engine::Maybe<board::JailRewardsSettingsProviderService> jailRewardsSettingsProviderService;
    engine::Maybe<account::BoardRewardCardDeckService> boardRewardCardDeckService;
    engine::Shared<world_ui::PostMatchCeremonyInputBlockedLevels> postMatchCeremonyInputBlockedLevels;
    engine::Maybe<world_ui::InGameBoostIntroductionMonitor> inGameBoostIntroductionMonitor;
    engine::Maybe<world_ui::PreGameBoostIntroductionMonitor> preGameBoostIntroductionMonitor;
    engine::Maybe<account::RewardMutatorService> rewardMutator;

    // The player
    engine::Maybe<account::PlayerLivesService> playerLivesService;
    engine::Maybe<social::AvatarProviderService> avatarProviderService;
    engine::Maybe<social::PlayerNameProviderService> playerNameProviderService;
    engine::Maybe<social::PlayerProfileService> playerProfileService;
    engine::Maybe<compliance::PlayerDataDeletionService> playerDataDeletionService;
    engine::Maybe<support::SupportService> supportService;
    engine::Maybe<world_ui::RateAppService> rateAppService;

    // Other players
    engine::Maybe<social::MischiefSocialFeatureService> mischiefSocialFeatureService;
    engine::Maybe<MischiefSocialFeatureBoardService> mischiefBoardService;
    engine::Maybe<social::MatchmakingTradeService> matchmakingTradeService;
    engine::Maybe<social::TradeService> tradeService;
    engine::Maybe<social::PosOrNegSocialFeatureService> posOrNegSocialFeatureService;  // none unless a tester has added the feature

    // Levels
    engine::Maybe<account::MatchGameManagerService> matchGameManagerService;
    engine::Maybe<match_scene::MatchGameBoostUnlockService> matchGameBoostUnlockService;
    engine::Maybe<inventory::BoostPurchaseSettingsProviderService> boostPurchaseSettingsProviderService;
    engine::Maybe<account::HeroModeService> heroModeService;
    engine::Maybe<config::FTUESettingsProviderService> ftueSettingsProviderService;
    engine::Maybe<const match3::IObjectiveTypeRegister> objectiveTypeRegister;

    // Events and features
    engine::Maybe<events::GameBrisaEventService> gameBrisaEventService;
    engine::Maybe<events::RewardTrackEventService> rewardTrackEventService;
    engine::Maybe<account::EndOfContentService> endOfContentService;
    engine::Maybe<shop::AdLotteryService> adLotteryService;
    engine::Maybe<config::GameFeatureRegistryService> gameFeatureRegistryService;

    // The app as a whole: its remote settings, version, analytics and running time
    engine::Maybe<settings::RemoteSettingsService> remoteSettingsService;
    engine::Maybe<config::GameVersionService> gameVersionService;
    engine::Maybe<framework::RedirectionService> redirectionService;
    engine::Maybe<analytics::GameAnalyticsService> analyticsService;
    engine::Maybe<deep_links::DeepLinkingService> deepLinkingService;
    engine::Maybe<analytics::SessionTrackerService> sessionTrackerService;
    engine::Maybe<framework::NetActiveTimeSinceStartupProvider> netActiveTimeSinceStartupProvider;
    engine::Maybe<dlc::GamePerformanceContextService> performanceContextService;
};

}  // namespace world
