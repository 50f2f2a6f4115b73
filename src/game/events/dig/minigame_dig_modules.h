#pragma once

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
    // How many there are.
    int MaxStageIndex() const { return m_eventPayload.Stages.Count(); }
    int CurrentStageIndex() const { return SaveData().CompletedStages; }
    // The last one stays on show when all are complete.
    int ShownStageIndex() const { return std::clamp(CurrentStageIndex(), 0, MaxStageIndex() - 1); }
    bool AreAllStagesRevealed() const { return CurrentStageIndex() >= MaxStageIndex(); }
    // An error for an index that is none.
    const MinigameDigStageData& TryGetStageDataForIndex(int stageIndex) const;
    int GetRandomSeed() const;
    // Of the pieces' places in that stage.
    int GetStageSeed(int stageIndex) const;

    int TryGetRevealCostForCoverInStage(int /*stageIndex*/, int /*coverIndex*/) const { return k_defaultRevealCost; }
    bool CanAnyCoverBeRevealedForCurrentStage() const;
    bool IsCoverRevealedForCurrentStage(int coverIndex) const { return SaveData().CurrentCoversRevealed.Contains(coverIndex); }
    // False without a token; an error for a cover that is gone.
    bool TrySpendCurrencyToRevealCover(int stageIndex, int coverIndex);
    // For free. False when it was gone.
    bool TryAddToCurrentCoversRevealed(int coverIndex) { return SaveData().CurrentCoversRevealed.Add(coverIndex); }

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

    // For so many completed stages; may be none.
    RewardPtr TryGetRewardForStageIndex(int index) const { return TryGetRewardForStep(index); }
};

}  // namespace events
