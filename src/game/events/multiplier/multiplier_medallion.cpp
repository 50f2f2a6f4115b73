#include "game/events/multiplier/multiplier_medallion.h"

#include "game/events/multiplier/multiplier_popups.h"

namespace events {

namespace {

class FIMultiplierLeaderboardMedallion : public FILeaderboardMedallion {
    std::string Refusal(const world::WorldSceneServices& services) const override {
        if (IsOffline(services)) return k_noConnection;
        const auto& event = dynamic_cast<const MultiplierLeaderboardEvent&>(*Event);
        const bool isRegistering = event.HasProgressInEvent() && !event.IsRegisteredToLeaderboardAndHasScores();
        return isRegistering && !event.CanShowEventEndPopup() ? "Info[StillRegistering]" : "";
    }

    Destination Choose(world::WorldSceneServices& services) override {
        auto& event = dynamic_cast<MultiplierLeaderboardEvent&>(*Event);
        const bool isOver = event.CanShowEventEndPopup();
        const bool isRanked = event.HasProgressInEvent() && event.IsRegisteredToLeaderboardAndHasScores();
        if (isOver && (isRanked || event.CanConcludeEvent())) return services.life->New<FSMultiplierLeaderboardEndPopup>(services, event);
        if (isRanked) return services.life->New<FSMultiplierLeaderboardMainPopup>(services, event);
        return services.life->New<FSMultiplierLeaderboardStartPopup>(services, isOver ? StartPopupVariant::End : StartPopupVariant::Start,
                                                                     event);
    }
};

const engine::Registered<FIMultiplierLeaderboardMedallion> s_multiplierMedallionInput;

}  // namespace

MultiplierLeaderboardMedallionView::MultiplierLeaderboardMedallionView(LeaderboardMedallionMono& mono, MultiplierLeaderboardEvent& event,
                                                                       world::WorldSceneServices& services)
    : LeaderboardMedallionView(mono, event, services), m_league(event) {
    event.OnRankUpdated.Add(this, &MultiplierLeaderboardMedallionView::UpdateRankPip);
    event.OnRewardsClaimed.Add(this, &MultiplierLeaderboardMedallionView::UpdateRewardsClaimablePip);
    UpdateRankPip(event.GetRankInLeaderboard());
    UpdateRewardsClaimablePip();
}

}  // namespace events
