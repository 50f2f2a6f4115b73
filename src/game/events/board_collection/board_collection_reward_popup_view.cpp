#include "game/events/board_collection/board_collection_reward_popup_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "game/events/ui/event_progress_bar.h"
#include "game/events/ui/reward_tiers_display.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/presentation/widgets/scroll_view_animator.h"

namespace events {

static const engine::Registered<FMBoardCollectionEventRewardPopup> s_boardCollectionRewardPopup;

void FMBoardCollectionEventRewardPopup::Describe(engine::Fields& f) {
    FMBoardCollectionEventPopup::Describe(f);
    f("InventoryAtlas", InventoryAtlas)("ProgressBarMono", ProgressBarMono)("RewardTiersDisplay", RewardTiersDisplay);
    f("ScrollViewAnimator", ScrollViewAnimator)("ScrollCompleteDelay", ScrollCompleteDelay);
    f("BackgroundTilePatternImage", BackgroundTilePatternImage)("ScrollViewTopDividerImage", ScrollViewTopDividerImage);
}

std::unique_ptr<framework::FlowView> FMBoardCollectionEventRewardPopup::CreateFlowView() {
    return std::make_unique<FVBoardCollectionEventRewardPopup>(*this);
}

void FVBoardCollectionEventRewardPopup::StateEntry_Presenting() {
    FVBoardCollectionEventPopup::StateEntry_Presenting();
    m_popup.ProgressBarMono->SetShouldHoldOnToFinalReward(true);
    m_popup.ProgressBarMono->OnRewardReached.Add(this, &FVBoardCollectionEventRewardPopup::OnRewardReached);
    m_lastRewardIndexCompleteOnProgressBar = -1;
    StartProgressBar(*m_popup.ProgressBarMono);

    const ProgressRewardsModule& tiers = m_event->ProgressRewardsModule();
    const int firstUnclaimed = tiers.GetIndexForNextUnclaimedReward();
    m_popup.RewardTiersDisplay->SetIndicesAboutToBeClaimed(tiers.GetClaimableIndices());
    m_popup.RewardTiersDisplay->DisplayRewards(tiers.GetAllRewards(), *m_popup.InventoryAtlas, firstUnclaimed);
    m_popup.RewardTiersDisplay->SetScrollToIndex(firstUnclaimed);
    m_scrollRoutine = PresentScrollingRewards(tiers.GetClaimableIndices(), tiers.GrandPrizeGoalIndex());
    m_isScrolling = true;

    WearArt();
    InitializeInputs();
}

void FVBoardCollectionEventRewardPopup::WearArt() {
    const BoardCollectionEventComponentProxy& art = m_event->ComponentProxyEvent();
    Wear(m_popup.BackgroundTilePatternImage, art.TryGetRewardPopupBackgroundTilePatternImage());
    Wear(m_popup.ScrollViewTopDividerImage, art.TryGetRewardPopupScrollViewTopDividerImage(BorderOf(m_popup.ScrollViewTopDividerImage)));
    for (const auto& row : m_popup.RewardTiersDisplay->DisplayItems()) {
        if (auto backing = art.TryGetRewardTierBackingImage()) row->SetBackingImage(std::move(backing));
        if (auto claimed = art.TryGetRewardTierClaimedImage()) row->SetClaimedImage(std::move(claimed));
        if (auto unclaimed = art.TryGetRewardTierUnclaimedImage()) row->SetUnclaimedImage(std::move(unclaimed));
        if (auto frame = art.TryGetRewardTierFrameImage()) row->SetFrameImage(std::move(frame));
    }
}

engine::Routine FVBoardCollectionEventRewardPopup::PresentScrollingRewards(engine::OrderedSet<int> claimableIndices, int grandPrizeIndex) {
    m_popup.ScrollViewAnimator->SetUserScrollAbility(false);
    for (const int index : claimableIndices) {
        // Waits until the bar has reached the tier, or has stopped: it doesn't pass a tier again that the start popup has shown as
        // reached.
        while (m_lastRewardIndexCompleteOnProgressBar < index && IsProgressBarAnimating()) co_yield engine::k_nextFrame;
        m_popup.RewardTiersDisplay->MarkRewardAtIndexClaimed(index);
        if (index == grandPrizeIndex) continue;
        m_popup.RewardTiersDisplay->MarkRewardAtIndexUnlocked(index + 1);
        co_yield m_popup.ScrollViewAnimator->VerticalScrollToTargetIndex(index + 1);
    }
    if (!claimableIndices.Contains(grandPrizeIndex)) m_popup.ScrollViewAnimator->SetUserScrollAbility(true);
    co_yield foundation::RoutineUtils::Wait(m_popup, m_popup.ScrollCompleteDelay);
}

void FVBoardCollectionEventRewardPopup::StateUpdate_Interactive() {
    m_isScrolling = m_scrollRoutine.Step();
    FVBoardCollectionEventPopup::StateUpdate_Interactive();
}

void FVBoardCollectionEventRewardPopup::StateUpdate_Backgrounding() {
    if (!IsAnimating()) FVBoardCollectionEventPopup::StateEntry_Backgrounding();
}

void FVBoardCollectionEventRewardPopup::StateEntry_Foregrounding() {
    SetObjectActive(true);
    GoToAnimation(PresentAnimName());
    InitializeInputs();
}

void FVBoardCollectionEventRewardPopup::StateEntry_Dismissing() {
    m_popup.ProgressBarMono->OnRewardReached.Remove(this, &FVBoardCollectionEventRewardPopup::OnRewardReached);
    m_scrollRoutine = {};
    FVBoardCollectionEventPopup::StateEntry_Dismissing();
}

}  // namespace events
