#pragma once

#include "game/events/dig/minigame_dig_event.h"
#include "game/events/dig/minigame_dig_main_popup_mono.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"

namespace events {

// Shows the board, the railway and the rewards, and leads from a completed stage to the next.
class FVMinigameDigMainPopup : public FVTitledEventPopup<MinigameDigEvent> {
public:
    explicit FVMinigameDigMainPopup(FMMinigameDigMainPopup& mono);
    ~FVMinigameDigMainPopup() override;

    MinigameDigRevealElement& Board() const { return *m_viewMono.MinigameDigRevealElement; }
    // Takes away a cover that has been paid for. The one that frees the last piece completes the stage, and its reward is given at once.
    void HideCoverAtIndex(int index);
    void ShowNotEnoughCurrencyMessage();
    // The reward of the stage that was completed last, as it was given: the studio may change it before the train has come.
    const rewards::RewardItems& CompletedStageItems() const { return m_completedStageItems; }

protected:
    void StateEntry_Presenting() override;
    void StateEntry_Interactive() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Dismissing() override;

private:
    struct Ceremonies;

    MinigameDigRevealModule& Rules() const { return m_event->MinigameDigRevealModule(); }
    void UpdateEventCurrencyLabel() { m_viewMono.SetEventCurrency(m_event->GetEventCurrency()); }
    void UpdateCoversGrid();
    void SetupRewardTrackTiers();
    std::string LocaliseStageLabel(int stageNumber) const;
    void RefreshGrandPrizeItemState();
    void SetTexts();

    void CompleteStageIfAllIsFound();
    void CompleteStage();
    void UpdateUnusedTiles(float seconds);
    void OnStageCompleteCeremonyComplete();
    void OnRevealElementHideCeremonyComplete();
    // The index of the tier whose reward comes next; the number of stages when all are complete.
    int TierIndex() const;

    FMMinigameDigMainPopup& m_viewMono;
    std::unique_ptr<Ceremonies> m_ceremonies;
    std::optional<float> m_unusedTilesRemovalTimer;
    rewards::RewardItems m_completedStageItems;
};

}  // namespace events
