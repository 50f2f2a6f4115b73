#pragma once

#include "game/events/leaderboards/leaderboard_event.h"
#include "game/events/ui/collecting_medallion.h"
#include "game/hud/medallions/medallion_input.h"

namespace engine {
class Label;
}

namespace settings {
class IConnectivityService;
}

// What the medallions of the events with a leaderboard have in common: a rank, a badge, and a sign while the phone is offline.
namespace events {

class FILeaderboardMedallion : public hud::FIEventMedallion {
public:
    using Destination = engine::Maybe<framework::FlowState>;

    engine::Ref<LeaderboardEvent> Event;

    // Opens what the medallion leads to. When that is nothing, the player is shown why.
    Destination TryCreateNextFlowState(world::WorldSceneServices& services) override;
    void Describe(engine::Fields& f) override;

protected:
    static constexpr const char* k_noConnection = "Info[NoConnection]";

    virtual Destination Choose(world::WorldSceneServices& services) = 0;
    static bool IsOffline(const world::WorldSceneServices& services);

private:
    engine::Ref<hud::MessageDisplayer> m_messageDisplayer;
};

class LeaderboardMedallionMono : public CollectingMedallionMono {
public:
    engine::Ref<FILeaderboardMedallion> Button;

    // Sets a number on the medallion. A number below 1 is hidden.
    void SetPlayerRankPip(int rank);
    void SetRewardsClaimablePip(int count);
    // Writes the rank without showing or hiding it; a rank below 1 becomes a dash.
    void SetPlayerRankLabel(int rank);
    void SetNotificationVisibility(bool isVisible);
    void SetConnectionStatus(bool isConnected);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_playerRankRoot, m_claimableRewardsRoot, m_connectedRoot;
    engine::Ref<engine::Label> m_playerRankText, m_claimableRewardsText;
    int m_rank = 0;
};

class LeaderboardMedallionView : public CollectingMedallionView {
public:
    LeaderboardMedallionView(LeaderboardMedallionMono& mono, LeaderboardEvent& event, world::WorldSceneServices& services);

    MedallionCeremonyType CeremonyType() const override { return m_ceremonyType; }

protected:
    void UpdateBadges() override;

    const engine::Ref<LeaderboardMedallionMono> m_medallion;

private:
    const settings::IConnectivityService& m_connectivityService;
    const MedallionCeremonyType m_ceremonyType;
};

template <class EventType, class View>
using LeaderboardMedallionKind = MedallionKindOf<EventType, LeaderboardMedallionMono, View>;

}  // namespace events
