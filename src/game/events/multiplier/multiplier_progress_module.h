#pragma once

#include <functional>

#include "engine/base/list.h"
#include "services/events/event_module.h"
#include "services/events/saved/saved_data_model.h"

namespace events {

struct MultiplierLeaderboardEventSaveData : SavedDataModel {
    int MultiplierTier = 0;
    bool ShouldResetTier = false;  // true from a level's start until its result
    int MultiplierTierLastSeenInPopup = 0;
    int UnhandledProgressBarProgress = 0;  // points that no popup's bar has shown
    std::string GmIdFirstRegisteredWith;

    std::string Name() const override { return "MultiplierLeaderboardEventSaveData"; }
    void Describe(engine::Fields& f) override;
};

// The multiplier climbs a tier with each win. Any other end of a level takes it back to the first, and so does closing the game
// in a level.
class MultiplierLeaderboardProgressModule : public EventModule {
public:
    using SaveDataProvider = std::function<MultiplierLeaderboardEventSaveData&()>;

    // The list of multipliers must have at least one tier.
    MultiplierLeaderboardProgressModule(SaveDataProvider saveDataProvider, engine::List<int> multiplierTiers,
                                        std::function<int()> rewardFactor)
        : m_saveDataProvider(std::move(saveDataProvider)),
          m_multiplierTiers(std::move(multiplierTiers)),
          m_rewardFactor(std::move(rewardFactor)) {}

    void Initialise() override;

    const engine::List<int>& MultiplierTiers() const { return m_multiplierTiers; }
    int MaxTier() const { return m_multiplierTiers.Count() - 1; }
    // The player's tier, kept within the table, which may have become shorter.
    int MultiplierTier() const { return std::clamp(m_saveDataProvider().MultiplierTier, 0, MaxTier()); }
    int CurrentMultiplier() const { return m_multiplierTiers[MultiplierTier()]; }
    // What a win brings. Ask before OnLevelWon: a win is paid at the tier that it was played at.
    int AmountToCollectOnLevelWin() const;

    void OnLevelEntered() { m_saveDataProvider().ShouldResetTier = true; }
    void OnLevelWon();
    void ResetTier();

private:
    const SaveDataProvider m_saveDataProvider;
    const engine::List<int> m_multiplierTiers;
    const std::function<int()> m_rewardFactor;
};

}  // namespace events
