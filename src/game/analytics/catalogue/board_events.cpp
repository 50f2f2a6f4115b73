#include "game/analytics/catalogue/event_catalogue.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/analytics/signals/board_signals.h"
#include "rules/board/cards/card_handler.h"
#include "rules/board/runtime/board_service.h"
#include "services/backend/game_manager_service.h"

namespace analytics {

EventBase DiceRollEvent(const DiceRollSignal& signal) {
    return {"dice_roll",
            {{"dice_result", signal.AmountRolled},
             {"tile_landed", signal.DestinationTileInfo.Name()},
             {"position", signal.DestinationTileInfo.IndexOnBoard()},
             {"is_double", signal.IsDouble}}};
}

EventBase BoardCompletedEvent(const BoardCompletedSignal& signal) {
    using enum account::CurrentActiveBoardStatsEnum;
    const account::GameAccountBoard& progress = signal.GameAccountService.Account().Board();
    const auto board = signal.BoardService.CurrentBoardInfo();
    return {"board_completed",
            {{"board_name", board ? board->City() : ""},
             {"board_id", progress.GetBoardIndex()},
             {"levels_won", progress.Stats.GetStat(LevelsWon)},
             {"dice_roll_count", progress.Stats.GetStat(DiceRolled)},
             {"doubles_count", progress.Stats.GetStat(DoublesRolled)},
             {"duplicate_cards_count", progress.Stats.GetStat(DeedCollectionDuplicateCountBoard)},
             {"coins_added", progress.Stats.GetStat(CoinsAdded)}},
            Attribution::Yes};
}

EventBase CurrencySpentEvent(const CurrencySpentSignal& signal) {
    return {"currency_spent",
            {{"level_id", signal.GameAccountService.Account().MatchGameProgress().GetLevelIndex()},
             {"context", engine::EnumName(signal.TransactionInfo.currencyChangeReason)},
             {"purchase", signal.TransactionInfo.purchasedItem},
             {"quantity_purchased", signal.TransactionInfo.purchasedItemQuantity},
             {"currency_spent", signal.Spent}},
            Attribution::Yes};
}

EventBase RewardClaimedEvent(const RewardClaimedSignal& signal) {
    std::vector<std::string> rewards;
    for (const inventory::ItemPtr& reward : signal.Rewards) rewards.push_back(reward->ToString());
    return {"reward_claimed",
            {{"context", signal.Context},
             {"reward_added", engine::Join(rewards, ",")},
             {"coin_added", AmountOf(account::InventoryTypeEnum::Money, signal.Rewards)},
             {"bonus_gift_offered", false},
             {"bonus_gift_redeemed", false},
             {"reward_boosted", false},
             {"boosting_player", ""},
             {"boosting_player_type", ""},
             {"boosting_player_id", ""}}};
}

EventBase EventRewardClaimedEvent(const EventRewardClaimedSignal& signal) {
    std::vector<std::string> rewards;
    for (const inventory::ItemPtr& reward : signal.Rewards) {
        const auto* const counted = dynamic_cast<const account::InventoryItem*>(reward.get());
        rewards.push_back(reward->ItemName() + (counted ? ":" + std::to_string(counted->Amount()) : ""));
    }
    return {"event_reward_claimed",
            {{"event_reward_collected", engine::Join(rewards, ",")},
             {"coins_added", AmountOf(account::InventoryTypeEnum::Money, signal.Rewards)},
             {"event_identifier", signal.EventIdentifier},
             {"final_tournament_position", signal.FinalTournamentPosition},
             {"final_tournament_trophies", signal.FinalTournamentTrophies},
             {"rewarded_ad_watched", signal.RewardedAdWatched},
             {"context", signal.Context}},
            Attribution::Yes};
}

EventBase EventCurrencyCacheUsedEvent(const EventCurrencyCacheUsedSignal& signal) {
    return {"event_currency_cache_used", {{"event_id", signal.EventID}, {"quantity", signal.Quantity}, {"context", signal.Context}}};
}

EventBase ShardRewardPackAwardedEvent(const account::ShardRewardPackAwardedSignal& signal) {
    return {"shard_reward_pack_awarded",
            {{"pack_size", signal.PackSize},
             {"pack_source", signal.PackSource},
             {"level_id", signal.LevelId},
             {"board_id", signal.BoardId},
             {"tutorial_deck_active", signal.TutorialDeckActive}}};
}

EventBase BoardShardSourceTriggeredEvent(const board::BoardShardSourceTriggeredSignal& signal) {
    return {"board_shard_source_triggered",
            {{"source_type", signal.SourceType},
             {"level_id", signal.LevelId},
             {"board_id", signal.BoardId},
             {"session_count", signal.SessionCount}}};
}

EventBase PosOrNegSocialFeatureEvent(const PosOrNegSocialFeatureSignal& signal) {
    return {"card_feature",
            {{"gm_id", signal.GameManagerService.Id()}, {"action_type", signal.Action}, {"player_name", signal.PlayerName}}};
}

EventBase SocialInteractionEvent(const SocialInteractionSignal& signal) {
    return {"social_interaction", {{"context", signal.Context}, {"outcome", signal.Outcome}, {"card_played", signal.CardPlayed}}};
}

EventBase EventInteractionEvent(const EventInteractionSignal& signal) {
    Properties parameters{{"context", engine::EnumName(signal.Context)},
                          {"event_identifier", engine::EnumName(signal.EventType)},
                          {"event_goal", signal.EventGoal},
                          {"event_progress", signal.EventProgress}};
    if (!signal.Outcome.empty()) parameters.Set("outcome", signal.Outcome);
    return {"event_interaction", std::move(parameters), Attribution::Yes};
}

}  // namespace analytics
