/*
 * Applies the rules of digging to the saved game. Covers of the current stage are paid for one at
 * a time, and their indices gather in the save until the stage is completed, which moves the stage
 * count on and empties the list. The save is fetched anew through the provider at each use, so no
 * copy of it is held here.
 */
#include "game/events/dig/minigame_dig_modules.h"

#include "kit/foundation/log_utils.h"

namespace events {

// Adds as unsigned because overflow of a signed int is undefined; the largest int plus 1 wraps
// round to the smallest.
static int WrappingSum(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) + static_cast<unsigned>(b)); }

MinigameDigRevealModule::MinigameDigRevealModule(const MinigameDigEventPayload& eventPayload, SaveDataProvider saveDataProvider,
                                                 IEventCurrencyHandler& currencyHandler, int eventStartTimeEpochSeconds)
    : m_eventPayload(eventPayload),
      m_saveDataProvider(std::move(saveDataProvider)),
      m_currencyHandler(currencyHandler),
      m_eventStartTimeEpochSeconds(eventStartTimeEpochSeconds) {}

const MinigameDigStageData& MinigameDigRevealModule::TryGetStageDataForIndex(int stageIndex) const {
    if (stageIndex < 0 || stageIndex >= MaxStageIndex()) foundation::LogUtils::ErrorLog("MinigameDigRevealModule stageIndex out of range");
    return m_eventPayload.Stages[stageIndex];
}

int MinigameDigRevealModule::GetRandomSeed() const {
    return WrappingSum(m_eventPayload.RandomSeed, m_eventPayload.AddEventStartTimeToRandomSeed ? m_eventStartTimeEpochSeconds : 0);
}

// Neighbouring stages get neighbouring seeds: a base of 100 gives 100, 101 and 102. The same
// payload and start time give the same seed again, so a stage can be laid out anew without saving
// its layout.
int MinigameDigRevealModule::GetStageSeed(int stageIndex) const { return WrappingSum(GetRandomSeed(), stageIndex); }

bool MinigameDigRevealModule::CanAnyCoverBeRevealedForCurrentStage() const {
    // Ruling out the end of the event first keeps the stage index below within range.
    if (AreAllStagesRevealed() || m_currencyHandler.GetEventCurrency() < k_defaultRevealCost) return false;
    for (int cover = 0; cover < TryGetStageDataForIndex(CurrentStageIndex()).TotalCovers(); ++cover) {
        if (!IsCoverRevealedForCurrentStage(cover)) return true;
    }
    return false;
}

// The cover is taken from the current stage whatever stageIndex says, as that serves only the
// price and the log; callers must pass the current index.
bool MinigameDigRevealModule::TrySpendCurrencyToRevealCover(int stageIndex, int coverIndex) {
    const int cost = TryGetRevealCostForCoverInStage(stageIndex, coverIndex);
    // Comes before any change, so a refusal leaves both the tokens and the save as they were.
    if (m_currencyHandler.GetEventCurrency() < cost) return false;
    if (!TryAddToCurrentCoversRevealed(coverIndex)) {
        foundation::LogUtils::ErrorLog(fmt::format("Index {} already revealed for stage {}!", coverIndex, stageIndex));
    }
    m_currencyHandler.DeductEventCurrency(cost);
    SaveData().AddEventCurrencySpent(cost);
    return true;
}

bool MinigameDigRevealModule::CanCompleteCurrentStage() const {
    return !AreAllStagesRevealed() &&
           SaveData().CurrentCoversRevealed.Count() >= TryGetStageDataForIndex(CurrentStageIndex()).TotalCovers();
}

// Does not check that the stage is done; CanCompleteCurrentStage answers that. A saved count of -2
// reads as stage 0 and so becomes 1.
void MinigameDigRevealModule::CompleteCurrentStage() {
    SaveData().CompletedStages = CurrentStageIndex() + 1;
    // Cover indices start from 0 in each stage, so any left here would count as dug in the next
    // one.
    SaveData().CurrentCoversRevealed.Clear();
}

}  // namespace events
