#pragma once

#include "game/events/core/medallion_contracts.h"

namespace account {
class RewardHandler;
}

namespace events {

class RewardTrackEvent;

// A reward track's part in the ceremony that flies a level's progress into the medallion. It gives the grand prize, too.
class RewardTrackMedallionCeremonyHandler : public engine::Living, public IEventMedallionCeremonyHandler {
public:
    RewardTrackMedallionCeremonyHandler(RewardTrackEvent& event, account::RewardHandler& rewardHandler)
        : m_rewardTrackEvent(event), m_rewardHandler(rewardHandler) {}

    // Keeps what the ceremony is still to show when the event has nothing pending any more.
    void CacheLastProgressChange(int value) { m_activelyConsumingProgress = value; }
    bool ProgressConsumed() const { return m_progressConsumed; }
    bool IsPouchToFollow = false;  // the pouch's ceremony then lets the counters show what was held back
    // Grants the grand prize once, when it has become claimable.
    void TryGrantGrandPrize();
    engine::Listeners<> CeremonyItemReachedDestination;

    bool HasPendingProgress() const override;
    int GetTotalRawUnmodifiedPendingProgress() const override;
    events::MedallionCeremonyType MedallionCeremonyType() const override { return MedallionCeremonyType::RewardTrackEvent; }
    std::string GetObjectiveType() const override;
    std::string RewardContext() const override;
    void OnMedallionCeremonyBegins() override { m_progressConsumed = false; }
    void ResetCeremony() override { m_progressConsumed = false; }
    void OnCeremonyItemReachedDestination() override;
    void TryConsumeProgressChangeMessage() override;

private:
    RewardTrackEvent& m_rewardTrackEvent;
    account::RewardHandler& m_rewardHandler;
    int m_activelyConsumingProgress = 0;
    bool m_progressConsumed = false;
};

}  // namespace events
