#include "game/events/leaderboards/leaderboard_medallion.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "game/framework/world_scene_services.h"
#include "services/settings/connectivity_service.h"

namespace events {

static const engine::Registered<LeaderboardMedallionMono> s_leaderboardMedallionMono;

void FILeaderboardMedallion::Describe(engine::Fields& f) {
    FIEventMedallion::Describe(f);
    f("MessageDisplayer", m_messageDisplayer);
}

bool FILeaderboardMedallion::IsOffline(const world::WorldSceneServices& services) {
    return !services.connectivityService->ConnectivityService().ConnectionStatus();
}

FILeaderboardMedallion::Destination FILeaderboardMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    if (!Event) return {};
    const std::string refusal = Refusal(services);
    if (refusal.empty()) return Choose(services);
    m_messageDisplayer->DisplayMessageWithKey(refusal);
    return {};
}

void LeaderboardMedallionMono::Describe(engine::Fields& f) {
    CollectingMedallionMono::Describe(f);
    f("Button", Button);
    f("PlayerRankRoot", m_playerRankRoot)("PlayerRankText", m_playerRankText)("ConnectedRoot", m_connectedRoot);
    f("ClaimableRewardsRoot", m_claimableRewardsRoot)("ClaimableRewardsText", m_claimableRewardsText);
}

void LeaderboardMedallionMono::SetPlayerRankPip(int rank) {
    m_playerRankRoot->SetActive(rank > 0);
    SetPlayerRankLabel(rank);
}

void LeaderboardMedallionMono::SetRewardsClaimablePip(int count) {
    SetNotificationVisibility(count > 0);
    m_claimableRewardsText->SetText(std::to_string(count));
}

void LeaderboardMedallionMono::SetPlayerRankLabel(int rank) {
    m_playerRankText->SetText(rank < 1 ? "—" : std::to_string(rank));
    const int before = std::exchange(m_rank, rank);
    if (rank > 0 && rank < before) GoToState("Climbed");
}

void LeaderboardMedallionMono::SetNotificationVisibility(bool isVisible) { m_claimableRewardsRoot->SetActive(isVisible); }

void LeaderboardMedallionMono::SetConnectionStatus(bool isConnected) { m_connectedRoot->SetActive(!isConnected); }

LeaderboardMedallionView::LeaderboardMedallionView(LeaderboardMedallionMono& mono, LeaderboardEvent& event,
                                                   world::WorldSceneServices& services)
    : CollectingMedallionView(mono, event, services),
      m_medallion(mono),
      m_connectivityService(services.connectivityService->ConnectivityService()),
      m_ceremonyType(event.MedallionCeremonyType()) {
    mono.Button->Event = event;
    event.OnEventTerminated.Add(this, &LeaderboardMedallionView::DestroyMedallion);
}

void LeaderboardMedallionView::UpdateBadges() { m_medallion->SetConnectionStatus(m_connectivityService.ConnectionStatus()); }

}  // namespace events
