#include "game/events/ui/event_progress_bar.h"

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "game/events/core/event_contracts.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "services/events/progress/progress_rewards_module.h"

namespace events {

static const engine::Registered<EventProgressBarWithRewards> s_eventProgressBarWithRewards;

engine::List<ProgressSegment> ProgressSegment::Along(const engine::List<int>& targets, int collected, int pending) {
    engine::List<ProgressSegment> segments;
    const std::int64_t total = std::int64_t{collected} + pending;
    for (int i = 0; i < targets.Count() && collected < total; ++i) {
        if (targets[i] <= collected) continue;
        const int start = i == 0 ? 0 : targets[i - 1];
        const int reached = static_cast<int>(std::min<std::int64_t>(total, targets[i]));
        segments.Add({i, collected - start, reached - start, targets[i] - start});
        collected = reached;
    }
    return segments;
}

void EventProgressBarWithRewards::Describe(engine::Fields& f) {
    f("ProgressBar", m_progressBar)("ProgressBarText", m_progressBarText)("EventTokenImage", m_eventTokenImage);
    f("ProgressBarReward", m_progressBarReward)("RewardFlyerTemplate", m_rewardFlyerTemplate)("RewardAnimation", m_rewardAnimation);
    f("InventoryAtlas", m_inventoryAtlas);
    f("ProgressBarFillDelay", m_progressBarFillDelay)("PostProgressBarFillDelay", m_postProgressBarFillDelay);
}

void EventProgressBarWithRewards::Initialise(const IProgressBarProgressProvider& provider,
                                             presentation::GameLocalisationService& localisationService,
                                             const ProgressRewardsModule& rewards) {
    m_progressBarProgressProvider = provider;
    m_progressRewardsModule = rewards;
    m_track = rewards;
    if (m_countKey.empty()) m_countKey = m_progressBarText->LocalisedKey();
    m_progressBarView = std::make_unique<presentation::ProgressBarView>(localisationService.LocalisationManager(), *m_progressBar);
    m_rewardAtEnd = std::make_unique<RewardAtEndOfBar>(*m_progressBarReward, *m_rewardAnimation, *m_rewardFlyerTemplate, m_inventoryAtlas);
}

engine::Routine EventProgressBarWithRewards::StartAnimationIfRequired() {
    m_rewardFlyerTemplate->Object().SetActive(false);
    const int pending = m_progressBarProgressProvider->GetPendingProgressBarUpdates();
    const int shown = m_progressBarProgressProvider->GetTotalProgress() - pending;
    const auto next = m_progressRewardsModule->GetNextRewardFromProgress(shown);
    if (!next.reward) {
        SetAllProgressRewardsClaimedView();
        return {};
    }
    m_rewardAtEnd->Show(next.reward->Reward, next.index);
    m_progressBarText->SetLocalisedKey(m_countKey);
    DrawBar(shown);
    if (pending <= 0) return {};
    engine::List<int> targets;
    for (const auto& entry : m_progressRewardsModule->ProgressRewards()) targets.Add(entry.Target);
    return FillCeremony(ProgressSegment::Along(targets, shown, pending));
}

void EventProgressBarWithRewards::DrawBar(int progress) {
    const auto next = m_progressRewardsModule->GetNextRewardFromProgress(progress).reward;
    // The bar begins at the last reward that was claimed, but not beyond the player's progress: the studio may since have moved
    // that reward ahead of him.
    const auto reached = m_progressRewardsModule->GetPreviousRewardFromProgress(progress).reward;
    const int base = std::min(m_progressRewardsModule->GetLastClaimedRewardProgressRequirement(), reached ? reached->Target : 0);
    if (next) m_progressBarView->Set(progress - base, next->Target - base);
}

engine::Routine EventProgressBarWithRewards::FillCeremony(engine::List<ProgressSegment> segments) {
    for (const ProgressSegment& segment : segments) {
        co_yield foundation::RoutineUtils::Wait(*this, m_progressBarFillDelay);
        co_yield m_progressBarView->AnimateProgressSequence(segment.starting, segment.reached, segment.size);
        if (segment.reached >= segment.size) AnimateRewardAtEndOfBar(segment.goalIndex);
        co_yield foundation::RoutineUtils::Wait(*this, m_postProgressBarFillDelay);
    }
    if (m_track) DrawBar(m_progressBarProgressProvider->GetTotalProgress());
}

engine::Task<> EventProgressBarWithRewards::AnimateRewardAtEndOfBar(int goalIndex) {
    if (!m_track) co_return;
    const bool isGrandPrize = goalIndex >= m_progressRewardsModule->GrandPrizeGoalIndex();
    const RewardPtr reached = RewardAt(goalIndex);
    const RewardPtr next = RewardAt(goalIndex + 1);
    OnRewardReached(goalIndex);
    if (!isGrandPrize || !m_shouldHoldFinalReward) co_await m_rewardAtEnd->FlyOff(reached, goalIndex);
    if (isGrandPrize) {
        SetAllProgressRewardsClaimedView();
    } else {
        m_rewardAtEnd->SlideIn(next, goalIndex + 1);
    }
}

RewardPtr EventProgressBarWithRewards::RewardAt(int goalIndex) const {
    const auto entry = m_progressRewardsModule->TryGetRewardByIndex(goalIndex);
    return entry ? entry->Reward : nullptr;
}

void EventProgressBarWithRewards::SetAllProgressRewardsClaimedView() {
    m_progressBarReward->SetVisibility(false);
    m_progressBar->SetSliderValue(1);
    m_progressBarText->SetDynamic(false);
    m_progressBarText->LocaliseWithKey("Label[Event_Complete]");
}

}  // namespace events
