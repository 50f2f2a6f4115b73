#include "game/world/tiles/board_reward_card_draw.h"

#include "game/rewards/ceremonies/shard_pouch_reward.h"
#include "game/world/flow/card_flows.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/reward_cards/board_reward_cards.h"
#include "rules/account/reward_cards/reward_card_deck_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/analytics/sessions/session_model.h"
#include "rules/board/cards/card_handler.h"
#include "rules/board/runtime/board_service.h"

namespace world {

void FSBoardRewardCardDraw::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    engine::Maybe<FlowState> ceremony;
    engine::Guarded("Drawing the pouch of a tile", [&] { ceremony = TryDrawPouch(); });
    SwapOrPop(*Stack(), ceremony);
}

engine::Maybe<framework::FlowState> FSBoardRewardCardDraw::TryDrawPouch() {
    using account::RewardHandlingContext;
    const auto choice = m_services.boardRewardCardDeckService->TryGetRewardCardPack();
    if (!choice) return {};

    const auto pouch = choice->ToRewardCardItem();
    const auto context = RewardHandlingContext::CreateCardPackRewardContext(RewardHandlingContext::k_utilityTileContext, choice->Reason());
    if (const auto unhandled = m_services.rewardHandler->HandleRewards({pouch}, context); !unhandled.empty()) {
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(unhandled, "Unhandled Board Reward Card Reward "));
        return {};
    }
    const auto cards = m_services.rewardCardDeckService->TryGetLastNRewardsFromDeck(pouch->DeckName(), pouch->Amount());
    if (!cards) return {};

    FlowState& ceremony = rewards::ShardPouchRewardPreset::CreatePouchPreset(m_services, context, *cards, pouch->DeckName()).Build();

    account::GameAccount& account = m_services.accountService->Account();
    m_services.signalProvider->Fire(
        board::BoardShardSourceTriggeredSignal{.SourceType = RewardHandlingContext::k_utilityTileContext,
                                               .LevelId = account.MatchGameProgress().GetLevelIndex(),
                                               .BoardId = m_services.boardService->CurrentBoardInfo()->ID(),
                                               .SessionCount = account.Facet<analytics::GameAccountSessionModel>().SessionCount()});
    return ceremony;
}

}  // namespace world
