#pragma once

#include <algorithm>

#include "game/events/minigames/step_rewards_module.h"
#include "game/events/picture_reveal/picture_reveal_data.h"

namespace events {

// The rules of revealing: which picture is on, which of its covers are gone, and what each costs. Indices count from 0; an index
// without a picture or a cover is an error.
class PictureRevealModule : public EventModule {
public:
    using SaveDataProvider = std::function<PictureRevealEventSaveData&()>;
    static constexpr int k_defaultRevealCost = 1;

    PictureRevealModule(const PictureRevealEventPayload& eventPayload, SaveDataProvider saveDataProvider,
                        IEventCurrencyHandler& currencyHandler)
        : m_eventPayload(eventPayload), m_saveDataProvider(std::move(saveDataProvider)), m_currencyHandler(currencyHandler) {}

    PictureRevealEventSaveData& SaveData() const { return m_saveDataProvider(); }
    // The number of pictures.
    int MaxPictureIndex() const { return m_eventPayload.Pictures.Count(); }
    // a damaged save may hold a negative number
    int CurrentPictureIndex() const { return std::max(SaveData().CompletedPictures, 0); }
    bool CurrentPictureIsLast() const { return CurrentPictureIndex() + 1 == MaxPictureIndex(); }
    bool AreAllPicturesRevealed() const { return CurrentPictureIndex() >= MaxPictureIndex(); }
    const PictureRevealPictureData& TryGetPictureDataForIndex(int pictureIndex) const;

    int TryGetRevealCostForCoverInPicture(int pictureIndex, int coverIndex) const;
    static int GetRevealCostForCoverIndexInPicture(int coverIndex, const PictureRevealPictureData& pictureData);
    bool CanAnyCoverBeRevealedForCurrentPicture() const;
    bool IsCoverRevealedForCurrentPicture(int coverIndex) const { return SaveData().CurrentCoversRevealed.Contains(coverIndex); }
    // Pays for a cover and takes it away. False with too few tokens; an error for a cover that is gone.
    bool TrySpendCurrencyToRevealCover(int pictureIndex, int coverIndex);

    bool CanCompleteCurrentPicture() const { return !AreAllPicturesRevealed() && ProgressInCurrentImage() >= GoalForCurrentImage(); }
    void CompleteCurrentPicture();

    // Progress and goal are counted in covers. When all pictures are complete the last one counts as current.
    int ProgressInCurrentImage() const;
    int GoalForCurrentImage() const;
    int TotalCoversForAllPictures() const { return CoversOfFirst(MaxPictureIndex()); }
    int TotalRevealedCoversForAllPictures() const;
    int TotalCurrencySpent() const;

private:
    int CoversOfFirst(int pictures) const;

    const PictureRevealEventPayload& m_eventPayload;
    const SaveDataProvider m_saveDataProvider;
    IEventCurrencyHandler& m_currencyHandler;
};

class PictureRevealRewardsModule : public StepRewardsModule {
public:
    static constexpr const char* k_ruleType = "picture-complete";

    explicit PictureRevealRewardsModule(const engine::List<RewardPtr>& rewards) : StepRewardsModule(rewards, k_ruleType) {}

    // The reward for so many completed pictures; there may be none.
    RewardPtr TryGetRewardForPictureIndex(int index) const { return TryGetRewardForStep(index); }
};

}  // namespace events
