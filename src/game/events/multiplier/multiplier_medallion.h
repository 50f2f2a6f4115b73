#pragma once

#include "game/events/leaderboards/leaderboard_medallion.h"
#include "game/events/multiplier/multiplier_leaderboard_event.h"

namespace events {

// Shows the player's rank, and how many rewards wait for him.
class MultiplierLeaderboardMedallionView : public LeaderboardMedallionView {
public:
    MultiplierLeaderboardMedallionView(LeaderboardMedallionMono& mono, MultiplierLeaderboardEvent& event,
                                       world::WorldSceneServices& services);

private:
    void UpdateRankPip(int rank) { m_medallion->SetPlayerRankPip(rank); }
    void UpdateRewardsClaimablePip() { m_medallion->SetRewardsClaimablePip(m_league->GetClaimableRewards()); }

    const engine::Ref<MultiplierLeaderboardEvent> m_league;
};

using MultiplierLeaderboardMedallionKind = LeaderboardMedallionKind<MultiplierLeaderboardEvent, MultiplierLeaderboardMedallionView>;

}  // namespace events
