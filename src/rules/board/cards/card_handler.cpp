#include "rules/board/cards/card_handler.h"

#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account.h"
#include "rules/account/reward_cards/board_reward_cards.h"
#include "rules/analytics/sessions/session_model.h"
#include "rules/board/runtime/board_service.h"

namespace board {

using account::RewardHandlingContext;

std::optional<int> DestinationOfCard(const ICard& card, const IBoardInfo& board, int currentTile) {
    if (const auto by = card.As<IByTilesCard>()) return board.GetIndexOfOffsetTile(currentTile, by->MoveAmount());
    if (const auto to = card.As<IToTileTypeCard>()) return board.GetIndexOfNearestTileType(to->TileType(), currentTile);
    if (const auto to = card.As<TeleportToTileChanceCardSO>()) return to->DestinationTileId();
    return std::nullopt;
}

std::optional<CardOutcome> CardHandler::TryHandle(engine::Maybe<const ICard> card) const {
    if (!card) return std::nullopt;
    for (const auto& strategy : m_strategies) {
        if (auto outcome = strategy->TryHandle(*card)) return outcome;
    }
    return std::nullopt;
}

std::optional<CardOutcome> ActionCardMoveStrategy::TryHandle(const ICard& card) {
    if (card.As<GoToJailChanceCardSO>()) return CardGoToJail();
    const IBoardInfo& board = *m_boardService.CurrentBoardInfo();
    const int current = m_boardService.AvatarModel().TileId;
    const auto destination = DestinationOfCard(card, board, current);
    if (!destination) return std::nullopt;

    // A card that would move the token by no step forward teleports it instead, as such a walk would never stop.
    int steps = 0;
    if (const auto by = card.As<MoveByTilesChanceCardSO>()) steps = by->MoveAmount();
    if (const auto to = card.As<MoveToTileTypeChanceCardSO>()) steps = board.GetNumberOfMovesToNearestTileType(to->TileType(), current);
    if (steps > 0) return CardMove{steps};
    return CardTeleport{*destination};
}

std::optional<CardOutcome> RewardCardStrategy::TryHandle(const ICard& card) {
    const auto gift = card.As<IRewardCard>();
    if (!gift) return std::nullopt;
    return CardRewardCeremony{.context = RewardHandlingContext::ActionCardContext,
                              .rewards = account::CopyShards(gift->Rewards()),
                              .requiresTapToOpen = gift->Rewards().size() > 1};
}

std::optional<CardOutcome> BoardDeckDrawCardCardStrategy::TryHandle(const ICard& card) {
    const auto draw = card.As<BoardDeckDrawCard>();
    if (!draw) return std::nullopt;
    const auto choice = m_services.boardRewardCardDeckService.TryGetRewardCardPack();
    if (!choice) return std::nullopt;
    const auto cards = m_services.rewardCardDeckService.TryDrawCards(choice->pack.Name(), draw->DrawCount);
    if (!cards || cards->empty()) return std::nullopt;

    const account::RewardContextProvider grant{
        RewardHandlingContext::k_cardContext, account::k_shardBoardDeckContext, {}, choice->Reason()};
    CardRewardCeremony ceremony{
        .context = RewardHandlingContext::CreateCardPackRewardContext(RewardHandlingContext::k_treasureCrateContext, choice->Reason()),
        .isGranted = true};
    ceremony.context.DeferredInventoryContext = grant.DeferredInventoryContext;  // the ceremony releases what this grant holds back
    for (const auto& drawn : *cards) {
        if (m_services.rewardCardDeckService.ActivateCard(*drawn, grant)) {
            ceremony.rewards.Add(drawn->Item());
        } else {
            foundation::LogUtils::ErrorLog("Unable to handle reward card!", true);
        }
    }

    account::GameAccount& account = m_services.gameAccountService.Account();
    m_services.signalProvider.Fire(
        BoardShardSourceTriggeredSignal{.SourceType = RewardHandlingContext::k_treasureCrateContext,
                                        .LevelId = account.MatchGameProgress().GetLevelIndex(),
                                        .BoardId = m_services.boardService.CurrentBoardInfo()->ID(),
                                        .SessionCount = account.Facet<analytics::GameAccountSessionModel>().SessionCount()});
    return ceremony;
}

}  // namespace board
