#include "game/events/multiplier/multiplier_progress_module.h"

#include "engine/data/fields.h"
#include "services/events/saved/saved_records.h"

namespace events {

void MultiplierLeaderboardEventSaveData::Describe(engine::Fields& f) {
    f("MultiplierTier", MultiplierTier)("ShouldResetTier", ShouldResetTier)("MultiplierTierLastSeenInPopup", MultiplierTierLastSeenInPopup);
    f("UnhandledProgressBarProgress", UnhandledProgressBarProgress)("GmIdFirstRegisteredWith", GmIdFirstRegisteredWith);
}

void MultiplierLeaderboardProgressModule::Initialise() {
    if (m_saveDataProvider().ShouldResetTier) ResetTier();
}

int MultiplierLeaderboardProgressModule::AmountToCollectOnLevelWin() const {
    return engine::SaturatedSum(std::int64_t{CurrentMultiplier()} * m_rewardFactor(), 0);
}

void MultiplierLeaderboardProgressModule::OnLevelWon() {
    MultiplierLeaderboardEventSaveData& saved = m_saveDataProvider();
    saved.MultiplierTier = std::min(MultiplierTier() + 1, MaxTier());
    saved.ShouldResetTier = false;
    // The popup no longer shows how the multiplier has dropped, if the player hasn't looked at it before this win.
    if (saved.MultiplierTier < saved.MultiplierTierLastSeenInPopup) saved.MultiplierTierLastSeenInPopup = 0;
}

void MultiplierLeaderboardProgressModule::ResetTier() {
    MultiplierLeaderboardEventSaveData& saved = m_saveDataProvider();
    saved.MultiplierTierLastSeenInPopup = MultiplierTier();
    saved.MultiplierTier = 0;
    saved.ShouldResetTier = false;
}

}  // namespace events
