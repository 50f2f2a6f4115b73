#include "game/analytics/properties/game_user_properties_provider.h"

#include "game/analytics/properties/live_event_figures.h"
#include "game/compliance/gdpr_service.h"
#include "game/notifications/game_local_notification_service.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/framework/time/monitored_timer.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/experiments/game_experiments_service.h"
#include "rules/social/game_social_service.h"
#include "services/analytics/providers/product_analytics_adapter.h"
#include "services/backend/core/player_life.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_content_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/presentation/game_graphics_quality_service.h"

namespace analytics {

// Content that has one of these in its id is part of an experiment.
static constexpr const char* k_userExperimentLowerCaseTagsForReporting[] = {"abtest", "a/btest", "ab test", "a/b test"};

GameUserPropertiesProvider::GameUserPropertiesProvider(Setup setup, Sources sources)
    : UserPropertiesProvider(std::move(setup)), m_sources(std::move(sources)) {
    m_userProperties.Set("product", UserPropertyValueConsts::productName);
    m_userProperties.Set("brand_group", UserPropertyValueConsts::brandGroup);
    m_userProperties.Set("store", engine::EnumName(m_sources.storeVendor));
    m_userProperties.Set("device_ram", m_sources.deviceMemoryMegabytes);
    m_countOfDevice = m_userProperties.size();
    m_sources.gameManagerService.Player().Bind(this, &GameUserPropertiesProvider::OnPlayerGone);
    m_sources.gameAccountService.ActiveGameAccountChanged.Add(this, &GameUserPropertiesProvider::OnActiveAccountChanged);
}

// Clears the properties of the player before, because those that aren't written with every event would go out as the next player's.
void GameUserPropertiesProvider::OnActiveAccountChanged(account::GameAccount&) {
    if (!std::exchange(m_hasPlayerGone, false)) return;  // the same player's account was loaded anew, and the board stays
    std::size_t place = 0;
    for (auto&& [name, value] : m_userProperties) {
        if (place++ >= m_countOfDevice) value = {};
    }
    m_formerScene = framework::SceneMono::Instance().Get();
}

void GameUserPropertiesProvider::RefreshUserProperties() {
    account::GameAccount& account = m_sources.gameAccountService.Account();
    RefreshProductAnalyticsUserId();
    UserPropertiesProvider::RefreshUserProperties();
    WriteSessionAndDevice();
    WriteAccount(account);
    WriteInventory(account);
    m_userProperties.Set("furthest_level", account.MatchGameProgress().GetLevelIndex());
    m_userProperties.Set("max_level", m_sources.endOfContentService.EndOfContentBarrierLevel());
    WriteBoard(account);
    WriteLiveEventProperties(m_userProperties, m_sources.eventService, m_sweepstakes, account);
    m_userProperties.Set("targeted_ads_allowed", m_sources.targetedAdsConsent.HasUserGivenConsentForTargetedAds());
    m_userProperties.Set("end_of_content_reached", m_sources.endOfContentService.IsInEndOfContent());
}

// Sets the user's id for product analytics. Only a player who has signed in has one, for it must be the same on all his devices.
void GameUserPropertiesProvider::RefreshProductAnalyticsUserId() const {
    if (m_sources.productAnalytics)
        m_sources.productAnalytics->SetUserId(m_sources.socialService.IsSocialNetworkLinked() ? m_sources.gameManagerService.Id() : "");
}

void GameUserPropertiesProvider::WriteSessionAndDevice() {
    m_userProperties.Set("session_time", m_sessions.sessionModel.SessionDuration());
    m_userProperties.Set("gm_id", m_sources.gameManagerService.Id());
    WriteExperiments();
    m_userProperties.Set("graphics_quality", m_sources.graphicsQualityService.CurrentQualitySettingsName());
    m_userProperties.Set("device_quality_tier", m_sources.lastResolvedQuality());
    m_userProperties.Set("notif_allowed", m_sources.localNotificationService.HasNotificationsPermission.Value());
}

void GameUserPropertiesProvider::WriteExperiments() {
    const std::vector<std::string> labels = m_sources.contentEngineService.GetContentDataExperimentLabels();
    PropertyValue::Texts groups(labels.begin(), labels.end());
    std::ranges::move(m_sources.experimentsService.GetActiveExperimentGroups(), std::back_inserter(groups));
    m_userProperties.Set("experiment_groups", std::move(groups));

    PropertyValue::Texts experiments = m_sources.experimentsService.GetActiveExperimentsAnalyticsMessage();
    for (const std::string& id : m_sources.contentEngineService.GetContentDataAnalyticsIds()) {
        const std::string lowerCase = engine::ToLower(id);
        for (const char* tag : k_userExperimentLowerCaseTagsForReporting) {
            if (lowerCase.find(tag) != lowerCase.npos) experiments.push_back(id);
        }
    }
    m_userProperties.Set("user_experiments", std::move(experiments));
}

void GameUserPropertiesProvider::WriteAccount(account::GameAccount& account) {
    using enum account::CurrentActiveBoardStatsEnum;
    Properties& p = m_userProperties;
    p.Set("player_token", engine::EnumName(account.PlayerToken().TryGetTokenEnum().value_or(account::BoardTokenEnum::Hat)));
    p.Set("furthest_board_id", account.Board().GetBoardIndex());
    p.Set("in_app_time", account.PlayTimeTracker().GetTotalPlayTimeInSeconds());
    p.Set("login_status", m_sources.socialService.IsSocialNetworkLinked());
    p.Set("days_logged_in_count", account.SocialLoginTracker().TotalLoginDays());
    p.Set("days_logged_in_streak", account.SocialLoginTracker().CurrentLoginStreak());
    p.Set("login_type", account.SocialLoginTracker().LoginType());
    p.Set("account_purchase_ltv", account.PurchaseHistory().GetTotalUSDValueOfPurchases());
    p.Set("purchase_count", account.PurchaseHistory().GetNumPurchases());

    const account::CurrentActiveBoardStatsCounter& stats = account.Board().Stats;
    p.Set("dice_roll_count_tier", stats.GetStat(DiceRollsTierCount));
    p.Set("dice_roll_count_board", stats.GetStat(DiceRolled));
    p.Set("dice_roll_doubles_count_tier", stats.GetStat(DoublesTolledTierCount));
    p.Set("dice_roll_doubles_count_board", stats.GetStat(DoublesRolled));
    p.Set("deed_collection_duplicate_count_board", stats.GetStat(DeedCollectionDuplicateCountBoard));
    p.Set("deed_collection_duplicate_count_tier", stats.GetStat(DeedCollectionDuplicateCountTier));
}

void GameUserPropertiesProvider::WriteInventory(account::GameAccount& account) {
    using enum account::InventoryTypeEnum;
    static constexpr std::pair<const char*, account::InventoryTypeEnum> k_quantities[] = {
        {"current_coin", Money},
        {"current_dice", Dice},
        {"current_action_cards", SocialFeatureCard},
        {"current_lives", Lives},
        {"current_boost_pregameboostlinebomb", PreGameBoostLineBomb},
        {"current_boost_pregameboostareabomb", PreGameBoostAreaBomb},
        {"current_boost_pregameboostcolourbomb", PreGameBoostColourBomb},
        {"current_boost_ingameboostdamagesingle", InGameBoostDamageSingle},
        {"current_boost_ingameboostdamagerow", InGameBoostDamageRow},
        {"current_boost_ingameboostdamagecolumn", InGameBoostDamageColumn},
        {"current_boost_ingameboostshuffle", InGameBoostShuffle},
    };
    static constexpr std::pair<const char*, account::InventoryTypeEnum> k_timers[] = {
        {"unlimited_lives_remaining", Lives},
        {"unlimited_pregameboostlinebomb_remaining", PreGameBoostLineBomb},
        {"unlimited_pregameboostareabomb_remaining", PreGameBoostAreaBomb},
        {"unlimited_pregameboostcolourbomb_remaining", PreGameBoostColourBomb},
    };
    for (const auto& [name, type] : k_quantities) m_userProperties.Set(name, account.Inventory().GetQuantity(type));
    for (const auto& [name, type] : k_timers) {
        const auto timer = account.Inventory().TryGetTimer(type);
        m_userProperties.Set(name, timer && timer->Running() ? PropertyValue(timer->TimeRemaining().TotalSeconds()) : PropertyValue(0));
    }
}

void GameUserPropertiesProvider::WriteBoard(account::GameAccount& account) {
    const auto scene = framework::SceneMono::Instance();
    const auto boardService =
        scene && m_formerScene != scene.Get() ? scene->GetServiceManager().GetService<board::BoardService>() : nullptr;
    const auto board = boardService ? boardService->CurrentBoardInfo() : nullptr;
    if (!board) return;

    const account::GameAccountPropertyPortfolio& deeds = account.PropertyPortfolio();
    const int tileIndex = account.PlayerToken().GetPlayerTokenPosition(*board);
    const auto tile = board->GetTileInfo(tileIndex);
    const auto share = [](int part, int whole) { return static_cast<float>(part) / static_cast<float>(whole); };
    Properties& p = m_userProperties;
    p.Set("furthest_board_name", board->ID());
    p.Set("current_tile_id", tileIndex);
    p.Set("current_tile_name", tile ? tile->Name() : "");
    p.Set("deed_collection_iteration_total", board->TargetPropertyLevel());
    p.Set("deed_collection_iteration_current", deeds.GetBoardLevel(*board));
    p.Set("deed_collection_progress", deeds.GetIterationProgressDescriptionAtCurrentLevel(*board));
    p.Set("deed_collection_percentage",
          share(deeds.GetTotalNumberOfPropertiesOwnedAtCurrentLevel(*board), board->GetTotalPropertiesCount()));
    p.Set("deed_collection_percentage_total",
          share(deeds.GetTotalNumberOfPropertiesOwnedForAllLevels(*board), board->GetTotalPropertiesCountForAllLevels()));
}

}  // namespace analytics
