#include "game/world/flow/card_flows.h"

#include "engine/base/life.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/rewards/ceremonies/reward_view.h"
#include "game/world/flow/avatar_move.h"
#include "game/world/tiles/jail_herald.h"
#include "rules/board/cards/card_handler.h"

namespace world {

namespace {

struct FlowStateOfCard {
    using State = framework::FlowState&;

    WorldSceneServices& services;

    State operator()(const board::CardMove& move) const { return services.life->New<FSAvatarMove>(services, move.moveAmount); }
    State operator()(const board::CardTeleport& teleport) const {
        return services.life->New<FSAvatarTeleport>(services, teleport.targetTileIndex);
    }
    State operator()(const board::CardGoToJail&) const { return services.life->New<FSGoToJailTileHerald>(services); }
    State operator()(const board::CardRewardCeremony& ceremony) const {
        // The card itself has shown its rewards, so the player may roll again while they still fly to their counters. Only a pouch,
        // which is yet to be opened, holds him up.
        const bool hasMoreToShow = rewards::FirstRewardCardsItem(ceremony.rewards) != nullptr;
        return rewards::RewardFlowStateBuilder::Create(services, ceremony.context, ceremony.rewards)
            .RequireTapToOpen(ceremony.requiresTapToOpen)
            .FlowStateTransitionBlocked(hasMoreToShow)
            .HandlesInventoryRewarding(!ceremony.isGranted)
            .Build();
    }
};

}  // namespace

engine::Maybe<framework::FlowState> TryHandleCard(WorldSceneServices& services, const board::CardHandler& handler,
                                                  engine::Maybe<const board::ICard> card) {
    const auto outcome = handler.TryHandle(card);
    if (!outcome) return {};
    return std::visit(FlowStateOfCard{services}, *outcome);
}

void SwapOrPop(framework::FlowStack& stack, engine::Maybe<framework::FlowState> next) {
    if (next) {
        stack.Swap(*next);
    } else {
        stack.Pop();
    }
}

}  // namespace world
