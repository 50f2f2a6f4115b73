/*
 * Gathers what a finished level brought into item lists for the popup and for the medallions. Both
 * kinds of held-back inventory come from one query over an account's deferred transactions and are
 * told apart by a type filter, so social feature cards go to the medallions and stay out of the
 * popup's list. Event progress takes its own path, from each event's handler through the same
 * reward mutator. The lists are built afresh on each call, and the class keeps only references to
 * the services.
 */
#include "game/world_ui/post_match/world_startup_match_reward_provider.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/world_scene_services.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_mutator_service.h"

namespace world_ui {

using account::InventoryTypeEnum;

namespace {

// An event that is a handler itself wins over one that hands out a handler. The result is null
// when the event is neither, so callers must check it.
engine::Maybe<events::IEventMedallionCeremonyHandler> CeremonyHandlerOf(events::IEvent& event) {
    if (auto* own = dynamic_cast<events::IEventMedallionCeremonyHandler*>(&event)) return own;
    const auto* delegating = dynamic_cast<const events::IEventWithMedallionCeremony*>(&event);
    return delegating ? delegating->TryGetMedallionCeremonyHandler() : nullptr;
}

}  // namespace

WorldStartupMatchRewardProvider::WorldStartupMatchRewardProvider(const world::WorldSceneServices& services)
    : m_gameAccountService(*services.accountService),
      m_rewardMutatorService(*services.rewardMutator),
      m_dozEventService(*services.gameBrisaEventService) {}

rewards::RewardItems WorldStartupMatchRewardProvider::GetRewardsForDeferredTransactionsWithContext(std::string_view context,
                                                                                                   const Filter& filter) const {
    rewards::RewardItems rewards;
    for (const auto& heldBack : m_gameAccountService.Account().DeferredInventory().GetDeferredTransactionsWithName(context)) {
        const InventoryTypeEnum type = heldBack->GetType();
        if (filter && !filter(type)) continue;
        // The held-back value already includes the multiplier, so the mutator is run on it here
        // only to learn which multiplier applies.
        const auto mutated =
            m_rewardMutatorService.MutateReward(context, std::make_shared<account::InventoryItem>(type, heldBack->Value()));
        const int multiplier = dynamic_cast<const account::InventoryItem&>(*mutated).Multiplier();
        // A held-back 40 with a multiplier of 2 becomes 20 with multiplier 2. The division drops
        // any remainder, and a multiplier of 0 yields 0 instead of dividing by zero.
        rewards.Add(std::make_shared<account::InventoryItem>(type, multiplier == 0 ? 0 : heldBack->Value() / multiplier, multiplier));
    }
    return rewards;
}

rewards::RewardItems WorldStartupMatchRewardProvider::GetPendingMatchLevelDeferredInventoryRewards(std::string_view context) const {
    return GetRewardsForDeferredTransactionsWithContext(
        context, [](InventoryTypeEnum type) { return type != InventoryTypeEnum::SocialFeatureCard; });
}

hud::MedallionCeremonyItems WorldStartupMatchRewardProvider::GetMedallionCeremonyItems() const {
    hud::MedallionCeremonyItems items;
    const rewards::RewardItems cards =
        GetRewardsForDeferredTransactionsWithContext(account::RewardHandlingContext::k_matchLevelCompleteContext,
                                                     [](InventoryTypeEnum type) { return type == InventoryTypeEnum::SocialFeatureCard; });
    if (!cards.empty()) {
        // One medallion item stands for the cards, built from the first entry.
        const auto& card = dynamic_cast<const account::InventoryItem&>(*cards.front());
        items.Add(std::make_shared<hud::MedallionCeremonyInventoryItem>(events::MedallionCeremonyType::CardFeature, card.InventoryType(),
                                                                        card.Amount()));
    }

    std::vector<std::shared_ptr<const hud::MedallionCeremonyEventItem>> progress;
    for (events::IEvent* event : m_dozEventService.GetAllEvents()) {
        const auto handler = CeremonyHandlerOf(*event);
        // Events without a handler or without unseen progress add no item.
        if (!handler || !handler->HasPendingProgress()) continue;
        const auto raw = std::make_shared<events::EventCurrencyItem>(*event, handler->GetObjectiveType(),
                                                                     handler->GetTotalRawUnmodifiedPendingProgress());
        const auto mutated =
            std::dynamic_pointer_cast<events::EventCurrencyItem>(m_rewardMutatorService.MutateReward(handler->RewardContext(), raw));
        // The cast gives null when the mutator returns another kind of item; the unmodified
        // progress is shown then.
        progress.push_back(std::make_shared<hud::MedallionCeremonyEventItem>(*handler, mutated ? mutated : raw));
    }
    // Sorting in a separate list keeps the card item in front. The sort is stable, so events with
    // equal sort order stay in the order of the service.
    std::ranges::stable_sort(progress, {},
                             [](const auto& item) { return item->EventMedallionCeremonyHandler->MedallionCeremonySortOrder(); });
    items.insert(items.end(), progress.begin(), progress.end());
    return items;
}

}  // namespace world_ui
