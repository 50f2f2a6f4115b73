#include "game/events/ui/reward_granting.h"

#include "game/framework/reward_services_package.h"
#include "game/framework/world_feature_junction.h"
#include "game/rewards/ceremonies/shard_pouch_reward.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/account/reward_cards/reward_card_deck_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/rewards/unseen_rewards.h"
#include "rules/events/reward_items.h"
#include "services/events/event.h"

namespace events {

// Goes through all rewards, and updates the event before each: the studio may have moved one to a step that the player has behind
// him, and the later ones wait until it is claimed.
rewards::RewardItems RewardGranting::ClaimAndGrant(Event& event, const RewardPtr& shown, rewards::IRewardServicesPackage& services,
                                                   const account::RewardContextProvider& context) {
    rewards::RewardItems itemsOfShown;
    for (const RewardPtr& reward : event.Rewards()) {
        event.Progress().Update();
        if (!reward->IsClaimable()) continue;
        reward->Claim();
        rewards::RewardItems items = RewardToItemBaseConverter::ToItemBaseArray(*reward);
        services.rewardHandler->HandleRewards(items, context);
        if (reward == shown) {
            itemsOfShown = std::move(items);
        } else {
            ShowAtOnce(items, services, context);
        }
    }
    return itemsOfShown;
}

void RewardGranting::NoteUnseen(const rewards::RewardItems& items, rewards::IRewardServicesPackage& services,
                                const account::RewardContextProvider& context) {
    const auto pouch = account::RewardCardsRewardItemExtensions::ContainsSingleRewardCardItem(items);
    const auto shards =
        pouch ? services.rewardCardDeckService->TryGetLastNRewardsFromDeck(pouch->DeckName(), pouch->Amount()) : std::nullopt;
    services.accountService->Account().Saved<account::UnseenRewards>().Note(context.DeferredInventoryContext, items,
                                                                            shards.value_or(rewards::RewardItems{}));
}

// The ceremony of the oldest rewards that the player hasn't seen; none when he has seen all. It only shows them: they are in the
// inventory already.
static engine::Maybe<framework::FlowState> TryCreateCeremonyOfOldest(rewards::IRewardServicesPackage& services) {
    const auto gift = services.accountService->Account().Saved<account::UnseenRewards>().Oldest();
    if (!gift) return {};
    const account::RewardContextProvider context{gift->occasion, gift->occasion};
    const auto pouch = account::RewardCardsRewardItemExtensions::ContainsSingleRewardCardItem(gift->items);
    auto ceremony = pouch && !gift->shards.empty()
                        ? rewards::ShardPouchRewardPreset::CreatePouchPreset(services, context, gift->shards, pouch->DeckName())
                        : rewards::RewardFlowStateBuilder::Create(services, context, gift->items);
    return ceremony.RequireTapToClaim(true).WillSkipInventoryStreamCeremony(true).Build();
}

engine::Maybe<framework::FlowState> RewardGranting::TryCreateCeremoniesOfUnseen(world::WorldSceneServices& services) {
    const int count = services.accountService->Account().Saved<account::UnseenRewards>().Count();
    const auto next =
        std::make_shared<presentation::GeneralFlowStateFeatureSchedular>([&services] { return TryCreateCeremonyOfOldest(services); });
    return world::ShowInARow(services, presentation::GenericFeatureJunction::Schedule(count, next));
}

void RewardGranting::ShowAtOnce(const rewards::RewardItems& items, rewards::IRewardServicesPackage& services,
                                const account::RewardContextProvider& context) {
    auto& deferred = services.accountService->Account().DeferredInventory();
    for (const inventory::ItemPtr& item : items) {
        const auto* const stored = dynamic_cast<const account::IInventoryItem*>(item.get());
        const auto heldBack =
            stored ? deferred.TryGetDeferredTransaction(context.DeferredInventoryContext, stored->InventoryType()) : nullptr;
        if (heldBack) heldBack->DeductAll();
    }
}

void RewardGranting::ShowAllAtOnce(rewards::IRewardServicesPackage& services, const account::RewardContextProvider& context) {
    auto& deferred = services.accountService->Account().DeferredInventory();
    deferred.DeductAndRemoveAllDeferredTransactionsWithName(context.DeferredInventoryContext);
}

std::optional<rewards::RewardFlowStateBuilder> RewardGranting::TryCreatePouchCeremony(const rewards::RewardItems& items,
                                                                                      rewards::IRewardServicesPackage& services,
                                                                                      const account::RewardContextProvider& context) {
    const auto pouch = account::RewardCardsRewardItemExtensions::ContainsSingleRewardCardItem(items);
    const auto cards =
        pouch ? services.rewardCardDeckService->TryGetLastNRewardsFromDeck(pouch->DeckName(), pouch->Amount()) : std::nullopt;
    if (!cards) return std::nullopt;
    return rewards::ShardPouchRewardPreset::CreatePouchPreset(services, context, *cards, pouch->DeckName());
}

}  // namespace events
