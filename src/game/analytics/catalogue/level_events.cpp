#include <span>

#include "game/analytics/catalogue/event_catalogue.h"
#include "game/analytics/catalogue/frame_rate_parameters.h"
#include "game/analytics/properties/game_user_properties_provider.h"
#include "game/analytics/properties/live_event_figures.h"
#include "game/match_scene/match_game_observer.h"
#include "kit/profiling/hitch_tracker.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session.h"
#include "rules/account/game_account.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/match_scene/levels/level_parameters.h"
#include "services/profiling/performance_tracking_service.h"

namespace analytics {

namespace {

constexpr const char* k_match3 = "Match 3";

struct EntityKey {
    const char* key;
    const char* entityId;
};

constexpr EntityKey k_collectedPieces[] = {
    {"red_tokens_collected", "TokenRed"},       {"yellow_tokens_collected", "TokenYellow"}, {"blue_tokens_collected", "TokenBlue"},
    {"green_tokens_collected", "TokenGreen"},   {"pink_tokens_collected", "TokenPink"},     {"orange_tokens_collected", "TokenOrange"},
    {"purple_tokens_collected", "TokenPurple"}, {"cyan_tokens_collected", "TokenCyan"},
};

constexpr EntityKey k_createdPieces[] = {
    {"total_targetbomb_created", "EntitySpecialTargetBomb"},
    // The two line bombs are swapped on purpose: the reports have always counted them so.
    {"horizontal_bomb_created", "EntitySpecialLineBombV"},
    {"vertical_bomb_created", "EntitySpecialLineBombH"},
    {"area_bomb_created", "EntitySpecialAreaBomb"},
    {"colour_bomb_created", "EntitySpecialColorBomb"},
    {"colour_colour_combo_created", "EntitySpecialDoubleColourBomb"},
    {"colour_area_combo_created", "EntitySpecialColorBombAreaBombCombo"},
    {"colour_line_combo_created", "EntitySpecialColorBombLineBombCombo"},
    {"colour_target_combo_created", "EntitySpecialColorBombTargetBombCombo"},
    {"area_area_combo_created", "EntitySpecialDoubleAreaBomb"},
    {"area_line_combo_created", "EntitySpecialAreaLineBomb"},
    {"area_target_combo_created", "EntitySpecialTargetAreaBomb"},
    {"line_line_combo_created", "EntitySpecialDoubleLineBomb"},
    {"line_target_combo_created", "EntitySpecialTargetLineBomb"},
    {"target_target_combo_created", "EntitySpecialDoubleTargetBomb"},
};

Properties DescribeGame(GameplayType gameplay, const std::string& gameType, int cost, const foundation::BuildData& build) {
    return {{"game_id", gameplay == GameplayType::Match3            ? k_match3
                        : gameplay == GameplayType::PromotionalPlay ? "Promotional Play"
                                                                    : "Unknown"},
            {"game_type", gameType.empty() ? k_match3 : gameType},
            {"game_name", UserPropertyValueConsts::productName},
            {"in_house_or_third_party", "Second Party"},
            {"provider", "Quorvel"},
            {"game_version", build.ApplicationVersion()},
            {"game_cost", cost}};
}

void AddLevelHitches(Properties& parameters, const profiling::HitchTracker& tracker) {
    using Utils = profiling::HitchTrackingUtils;
    constexpr std::pair<const char*, int> k_sizes[] = {{"hitches_xs", Utils::k_xsBucket}, {"hitches_s", Utils::k_sBucket},
                                                       {"hitches_m", Utils::k_mBucket},   {"hitches_l", Utils::k_lBucket},
                                                       {"hitches_xl", Utils::k_xlBucket}, {"hitches_xxl", Utils::k_xxlBucket}};
    for (const auto& [key, bucket] : k_sizes) parameters.Set(key, tracker.GetHitchCountForBucket(bucket));
}

void AddLevelResult(Properties& parameters, const LevelAccountSignal& signal) {
    const int movesLeft = signal.MatchGameSession.Moves();
    parameters.Set("outcome", engine::EnumName(signal.MatchGameObserver.MatchOutcome()));
    parameters.Set("level_id", signal.LevelParameters.levelIndex);
    parameters.Set("level_difficulty", signal.LevelParameters.difficulty);
    parameters.Set("level_version", signal.LevelData.UID());
    parameters.Set("moves_starting", signal.LevelData.numMoves);
    parameters.Set("moves_remaining", movesLeft);
    parameters.Set("moves_used", signal.LevelData.numMoves - movesLeft);
    parameters.Set("win_streak_level", signal.WinStreakService.PreviousTier());
    parameters.Set("win_streak_boosts_used", signal.MatchGameObserver.WinStreakBoostsUsed);
    parameters.Set("time_taken", signal.MatchGameObserver.TotalTimeTakenInSeconds());
    parameters.Set("mode", signal.LevelAccountMode);
}

void AddLevelSpending(Properties& parameters, const account::CurrentMatchGameLevelStatsCounter& stats) {
    using enum account::CurrentMatchGameLevelStatsEnum;
    parameters.Set("attempts", stats.GetStat(NumLevelAttempts));
    parameters.Set("continue_used", stats.GetStat(NumPlayOnsPurchased) > 0);
    parameters.Set("num_boosts_used", stats.GetStat(BoostsUsed));
    parameters.Set("boost_pregameboostlinebomb_used", stats.GetStat(PreGameBoostLineBombsUsed));
    parameters.Set("boost_pregameboostareabomb_used", stats.GetStat(PreGameBoostAreaBombUsed));
    parameters.Set("boost_pregameboostcolourbomb_used", stats.GetStat(PreGameBoostColourBombUsed));
    parameters.Set("boost_ingameboostdamagesingle_used", stats.GetStat(DamageSingleBoostsUsed));
    parameters.Set("boost_ingameboostdamagerow_used", stats.GetStat(DamageRowBoostsUsed));
    parameters.Set("boost_ingameboostdamagecolumn_used", stats.GetStat(DamageColumnBoostsUsed));
    parameters.Set("boost_ingameboostshuffle_used", stats.GetStat(ShuffleBoostsUsed));
    parameters.Set("currency_value_used", stats.GetStat(CurrencyUsed));
}

// Adds the tracker's count of each kind of piece. A kind that never came is left out, rather than sent as a 0.
void AddPieces(Properties& parameters, std::span<const EntityKey> keys, const match_scene::MatchGameEntityStatTracker& tracker) {
    for (const auto& [key, entityId] : keys) {
        if (const int* const count = tracker.GetStats().Find(entityId)) parameters.Set(key, static_cast<unsigned>(*count));
    }
}

void AddLevelRewards(Properties& parameters, const match_scene::LevelParameters& level) {
    const auto variant = level.matchGameRewards ? level.matchGameRewards->SelectActiveVariant(level) : nullptr;
    if (!variant) return;
    parameters.Set("dice_earned", AmountOf(account::InventoryTypeEnum::Dice, variant->Rewards));
    parameters.Set("action_cards_earned", AmountOf(account::InventoryTypeEnum::SocialFeatureCard, variant->Rewards));
}

}  // namespace

EventBase GameReadyEvent(const GameReadySignal& signal, const foundation::BuildData& build) {
    return {"game_ready", DescribeGame(signal.GameplayType, k_match3, 0, build)};
}

EventBase PlayEvent(const PlaySignal& signal, const foundation::BuildData& build) {
    Properties parameters = DescribeGame(signal.GameplayType, signal.MinigameType, signal.GameCost, build);
    parameters.Set("result", signal.Outcome);
    for (const auto& [key, text] : signal.AdditionalData) parameters.TryAdd(key, text);
    return {"play", std::move(parameters)};
}

EventBase LevelStartEvent(const LevelStartSignal& signal) {
    return {"level_start", {{"level_id", signal.LevelId}, {"level_version", signal.LevelVersion}}};
}

EventBase FTUEM3Event(const FTUEM3Signal& signal) {
    int progress = 0, target = 0;
    for (const auto& [context, objectives] : signal.MatchGameSession.Objectives().TrackedObjectives()) {
        for (const match3::TrackedObjective* objective : objectives) {
            progress += objective->Progress.Value();
            target += objective->TargetProgress();
        }
    }
    return {"ftuem3",
            {{"step_name", signal.StepName},
             {"level_id", signal.LevelIndex},
             {"moves_starting", signal.LevelData.numMoves},
             {"move", signal.MovesMade},
             {"objective_percentage", target == 0 ? 0.f : 100 * static_cast<float>(progress) / static_cast<float>(target)},
             {"time_taken", signal.TimeTaken}}};
}

EventBase LevelAccountEvent(const LevelAccountSignal& signal) {
    const profiling::PerformanceTrackingService& performance = signal.PerformanceTrackingService;
    const match3::ObjectivesProgress& objectives = signal.MatchGameSession.Objectives();
    Properties parameters;
    AddLoadTimeAndFrameRates(parameters, performance.LastSceneTransitionDurationSeconds(), performance.PerformanceTracker());
    if (signal.HitchTracker) AddLevelHitches(parameters, *signal.HitchTracker);
    AddLevelResult(parameters, signal);
    AddLevelSpending(parameters, signal.GameAccount.CurrentMatchLevelStatsCounter());
    AddPieces(parameters, k_collectedPieces, signal.MatchGameObserver.EntityDestroyedStatTracker());
    AddPieces(parameters, k_createdPieces, signal.MatchGameObserver.EntityCreatedStatTracker());
    parameters.Set("objective_percentage", objectives.GetNormalizedProgressForAllObjectives() * 100);
    if (objectives.IsComplete()) AddLevelRewards(parameters, signal.LevelParameters);
    AddLiveEventEarnings(parameters, signal);
    return {"level_account", std::move(parameters), Attribution::Yes};
}

}  // namespace analytics
