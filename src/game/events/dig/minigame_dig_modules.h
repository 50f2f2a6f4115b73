#pragma once

#include <algorithm>

#include "game/events/dig/minigame_dig_data.h"
#include "game/events/minigames/step_rewards_module.h"

namespace events {

// The rules of digging: which stage is on, which of its covers are gone, and what one costs. It keeps all that in the saved game.
class MinigameDigRevealModule : public EventModule {
public:
    using SaveDataProvider = std::function<MinigameDigEventSaveData&()>;
    static constexpr int k_defaultRevealCost = 1;

    MinigameDigRevealModule(const MinigameDigEventPayload& eventPayload, SaveDataProvider saveDataProvider,
                            IEventCurrencyHandler& currencyHandler, int eventStartTimeEpochSeconds);

    MinigameDigEventSaveData& SaveData() const { return m_saveDataProvider(); }
    // The number of stages.
    int MaxStageIndex() const { return m_eventPayload.Stages.Count(); }
    int CurrentStageIndex() const { return std::max(SaveData().CompletedStages, 0); }  // a damaged save may hold a negative number
    // The stage on show: the last one stays when all are complete.
    int ShownStageIndex() const { return std::clamp(CurrentStageIndex(), 0, MaxStageIndex() - 1); }
    bool AreAllStagesRevealed() const { return CurrentStageIndex() >= MaxStageIndex(); }
    // The data of the stage with this index; an error when there is no such stage.
    const MinigameDigStageData& TryGetStageDataForIndex(int stageIndex) const;
    int GetRandomSeed() const;
    // The seed that places the pieces in that stage.
    int GetStageSeed(int stageIndex) const;

    int TryGetRevealCostForCoverInStage(int /*stageIndex*/, int /*coverIndex*/) const { return k_defaultRevealCost; }
    bool CanAnyCoverBeRevealedForCurrentStage() const;
    // Whether a cover of the current stage is gone. All covers are, once all stages are complete.
    bool IsCoverRevealedForCurrentStage(int coverIndex) const {
        return AreAllStagesRevealed() || SaveData().CurrentCoversRevealed.Contains(coverIndex);
    }
    // Pays for a cover and takes it away. False without a token; an error for a cover that is gone.
    bool TrySpendCurrencyToRevealCover(int stageIndex, int coverIndex);
    // Takes a cover away for free. False when it was gone.
    bool TryAddToCurrentCoversRevealed(int coverIndex) {
        return !IsCoverRevealedForCurrentStage(coverIndex) && SaveData().CurrentCoversRevealed.Add(coverIndex);
    }

    bool CanCompleteCurrentStage() const;
    void CompleteCurrentStage();

private:
    const MinigameDigEventPayload& m_eventPayload;
    const SaveDataProvider m_saveDataProvider;
    IEventCurrencyHandler& m_currencyHandler;
    const int m_eventStartTimeEpochSeconds;
};

class MinigameDigRewardsModule : public StepRewardsModule {
public:
    static constexpr const char* k_ruleType = "stage-complete";

    explicit MinigameDigRewardsModule(const engine::List<RewardPtr>& rewards) : StepRewardsModule(rewards, k_ruleType) {}

    // The reward for so many completed stages; there may be none.
    RewardPtr TryGetRewardForStageIndex(int index) const { return TryGetRewardForStep(index); }
};

}  // namespace events
