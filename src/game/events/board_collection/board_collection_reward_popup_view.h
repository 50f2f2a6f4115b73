#pragma once

#include "game/events/board_collection/board_collection_popup_view.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace presentation {
class ScrollViewAnimator;
}  // namespace presentation

namespace events {

class RewardTiersDisplay;

class FMBoardCollectionEventRewardPopup : public FMBoardCollectionEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/BOARDCOLLECTIONEVENT/BoardCollectionEventRewardPopup.prefab";

    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<EventProgressBarWithRewards> ProgressBarMono;
    engine::Ref<events::RewardTiersDisplay> RewardTiersDisplay;
    engine::Ref<presentation::ScrollViewAnimator> ScrollViewAnimator;
    engine::Ref<engine::Image> BackgroundTilePatternImage, ScrollViewTopDividerImage;
    float ScrollCompleteDelay = 0.5f;  // in seconds

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Shows the tiers as the player last saw them, and ticks those off that were reached as the bar gets to each.
class FVBoardCollectionEventRewardPopup : public FVBoardCollectionEventPopup {
public:
    explicit FVBoardCollectionEventRewardPopup(FMBoardCollectionEventRewardPopup& mono)
        : FVBoardCollectionEventPopup(mono), m_popup(mono) {}

    bool IsCeremonyPlaying() const { return m_isScrolling || IsProgressBarAnimating(); }

protected:
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Backgrounding() override { GoToAnimation(DismissAnimName()); }
    void StateUpdate_Backgrounding() override;
    void StateEntry_Foregrounding() override;
    void StateEntry_Dismissing() override;

private:
    void WearArt();
    void OnRewardReached(int index) { m_lastRewardIndexCompleteOnProgressBar = index; }
    engine::Routine PresentScrollingRewards(engine::OrderedSet<int> claimableIndices, int grandPrizeIndex);

    FMBoardCollectionEventRewardPopup& m_popup;
    engine::Routine m_scrollRoutine;
    bool m_isScrolling = false;
    int m_lastRewardIndexCompleteOnProgressBar = -1;
};

}  // namespace events
