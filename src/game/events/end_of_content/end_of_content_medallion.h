#pragma once

#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/leaderboards/leaderboard_medallion.h"
#include "game/rewards/streams/stream_destination_provider.h"

namespace events {

// Shows the player's rank in the league. Trophies that are won on the board land here too.
class EndOfContentMedallionView : public LeaderboardMedallionView, public rewards::IInventoryStreamDestination {
public:
    EndOfContentMedallionView(LeaderboardMedallionMono& mono, EndOfContentEvent& event, world::WorldSceneServices& services);

    account::InventoryTypeEnum InventoryType() const override { return account::InventoryTypeEnum::EndOfContentToken; }

private:
    void UpdateBadges() override;
    void UpdateRankPip(int rank) { m_medallion->SetPlayerRankPip(rank); }

    const engine::Ref<EndOfContentEvent> m_league;
};

class EndOfContentMedallionKind : public LeaderboardMedallionKind<EndOfContentEvent, EndOfContentMedallionView> {
public:
    engine::List<Look> LooksOf(const IEvent&, const world::WorldSceneServices&) const override { return {{.joinsColumn = false}}; }
};

}  // namespace events
