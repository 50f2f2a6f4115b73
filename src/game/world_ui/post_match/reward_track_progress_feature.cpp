#include "game/world_ui/post_match/reward_track_progress_feature.h"

#include <limits>
#include <memory>
#include <optional>
#include <utility>

#include "game/rewards/ceremonies/reward_view.h"
#include "game/rewards/ceremonies/shard_pouch_reward.h"
#include "game/world_ui/hud/world_hud.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/reward_cards/reward_card_deck_service.h"
#include "rules/account/rewards/reward_cards.h"

namespace world_ui {

using account::RewardHandlingContext;

namespace {

// The goals that are reached and whose rewards the player hasn't had. What was reached before the last level doesn't tell: the studio may
// have moved the goals since. The grand prize is never among them.
engine::List<int> GoalsToReward(const events::IRewardTrackProgress& track) {
    const int end = track.TryFindGoalIndex(track.GetTotalProgress()).value_or(track.GrandPrizeGoalIndex());
    engine::List<int> goals;
    for (int goal = 0; goal < end; ++goal) {
        if (track.HasRewardLeftForGoalIndex(goal)) goals.Add(goal);
    }
    return goals;
}

}  // namespace

bool RequiresNonSkippablePostMatchRewardCeremony(const events::IRewardTrackProgress& track) {
    if (track.IsEnoughProgressReachedToClaimGrandPrize()) return true;
    return std::ranges::any_of(GoalsToReward(track), [&track](int goal) {
        return rewards::FirstRewardCardsItem(track.GetRewardItemsForGoalIndex(goal)) != nullptr;
    });
}

bool IsRewardTrackFilling(const world::WorldSceneServices& services) {
    const MedallionViews& medallions = services.worldHUDService->View().MedallionViews();
    return !medallions.GetMedallionsOfType<IRewardTrackMedallion>(&IRewardTrackMedallion::IsProgressBarAnimating).empty();
}

void RewardTrackProgressFlowStateFeature::StateUpdate_Active() {
    if (m_rewardTrackEvent) {
        for (const int goal : GoalsToReward(*m_rewardTrackEvent)) GrantGoal(goal, m_rewardTrackEvent->GrandPrizeGoalIndex() - goal);
        m_rewardTrackEvent->HandPendingProgressToCeremony();
        if (!m_rewardTrackEvent->CanShowMedallion() && m_schedule.empty()) ShowHeldBackRewards();
        if (m_rewardTrackEvent->IsEnoughProgressReachedToClaimGrandPrize()) ScheduleGrandPrize();
    }
    if (m_schedule.empty()) {
        Stack()->Pop();
        return;
    }
    auto& junction = m_services.life->New<presentation::GenericFeatureJunction>(std::move(m_schedule));
    Stack()->Swap(m_services.life->New<framework::FSFeatureJunction>(junction));
}

void RewardTrackProgressFlowStateFeature::GrantGoal(int goalIndex, int priority) {
    // Also one that this game can't give: the next rewards wait until it is claimed, and the grand prize with them.
    if (!m_rewardTrackEvent->TryClaimRewardForGoalIndex(goalIndex)) return;
    const rewards::RewardItems items = m_rewardTrackEvent->GetRewardItemsForGoalIndex(goalIndex);
    const rewards::RewardItems unhandled = m_services.rewardHandler->HandleRewards(items, RewardHandlingContext::RewardTrackEventContext);
    if (!unhandled.empty()) {
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(unhandled, "Unhandled Reward Track reward "));
        return;
    }

    const auto pouch = account::RewardCardsRewardItemExtensions::ContainsSingleRewardCardItem(items);
    if (!pouch) return;
    const auto cards = m_services.rewardCardDeckService->TryGetLastNRewardsFromDeck(pouch->DeckName(), pouch->Amount());
    if (!cards) return;
    Schedule(rewards::ShardPouchRewardPreset::CreatePouchPreset(m_services, RewardHandlingContext::RewardTrackEventContext, *cards,
                                                                pouch->DeckName())
                 .Build(),
             priority);
    ScheduleMedallionWait();
}

// Otherwise the medallion's ceremony does it, or that of a pouch.
void RewardTrackProgressFlowStateFeature::ShowHeldBackRewards() {
    m_services.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(
        RewardHandlingContext::k_rewardTrackEventContext);
}

// Only shown here. It has been granted, by the medallion's ceremony or when that was handed the progress.
void RewardTrackProgressFlowStateFeature::ScheduleGrandPrize() {
    if (m_schedule.empty()) ScheduleMedallionWait();

    const auto& context = RewardHandlingContext::RewardTrackEventGrandPrizeContext;
    const rewards::RewardItems items = m_rewardTrackEvent->GetRewardItemsForGoalIndex(m_rewardTrackEvent->GrandPrizeGoalIndex());
    const auto pouch = account::RewardCardsRewardItemExtensions::ContainsSingleRewardCardItem(items);
    const auto cards =
        pouch ? m_services.rewardCardDeckService->TryGetLastNRewardsFromDeck(pouch->DeckName(), pouch->Amount()) : std::nullopt;
    rewards::RewardFlowStateBuilder builder =
        cards ? rewards::ShardPouchRewardPreset::CreatePouchPreset(m_services, context, *cards, pouch->DeckName())
              : rewards::RewardFlowStateBuilder::Create(m_services, context, items);
    builder.RequireTapToOpen(true).PromptNotificationPermissionWhenClosing(true).UsingRewardCeremonyStyle(
        rewards::RewardCeremonyStyles::GrandPrize);
    Schedule(builder.Build(), 0);
}

void RewardTrackProgressFlowStateFeature::Schedule(framework::FlowState& state, int priority) {
    m_schedule.Add(std::make_shared<presentation::GeneralFlowStateFeatureSchedular>([&state] { return &state; }, priority));
}

void RewardTrackProgressFlowStateFeature::ScheduleMedallionWait() {
    Schedule(NewState<FSRewardTrackMedallionCeremonyWait>(), std::numeric_limits<int>::max());
}

void FSRewardTrackMedallionCeremonyWait::StateUpdate_Active() {
    if (!IsRewardTrackFilling(m_services)) Stack()->Pop();
}

}  // namespace world_ui
