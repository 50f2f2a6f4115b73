#pragma once

#include "game/events/leaderboards/leaderboard_medallion.h"
#include "game/events/race/competitive_burst_event.h"

namespace events {

// Counts down the race, and between two races the time in which one can still begin.
class CompetitiveBurstMedallionView : public LeaderboardMedallionView {
public:
    CompetitiveBurstMedallionView(LeaderboardMedallionMono& mono, CompetitiveBurstEvent& event, world::WorldSceneServices& services);

protected:
    engine::DateTime EndTime() const override;

private:
    void UpdateNotificationVisibility() { m_medallion->SetNotificationVisibility(m_races->GetNotificationVisibility()); }
    void UpdateRankLabel(int rank) { m_medallion->SetPlayerRankLabel(rank); }
    void UpdateRaceState(bool inRace) { m_inRace = inRace; }

    const engine::Ref<CompetitiveBurstEvent> m_races;
    bool m_inRace;
};

using CompetitiveBurstMedallionKind = LeaderboardMedallionKind<CompetitiveBurstEvent, CompetitiveBurstMedallionView>;

}  // namespace events
