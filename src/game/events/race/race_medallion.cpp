#include "game/events/race/race_medallion.h"

#include "game/events/race/race_popups.h"

namespace events {

namespace {

class FICompetitiveBurstMedallion : public FILeaderboardMedallion {
    std::string Refusal(const world::WorldSceneServices& services) const override {
        if (IsOffline(services)) return k_noConnection;
        return dynamic_cast<const CompetitiveBurstEvent&>(*Event).IsWaitingForLeaderboardToFreeze() ? "Info[WaitingForResults]" : "";
    }

    Destination Choose(world::WorldSceneServices& services) override {
        auto& event = dynamic_cast<CompetitiveBurstEvent&>(*Event);
        if (event.ShouldShowActiveRacePopup()) return services.life->New<FSCompetitiveBurstEventMainPopup>(services, event);
        if (event.ShouldShowEndRacePopup()) return services.life->New<FSCompetitiveBurstEventRaceEndedPopup>(services, event);
        const auto variant = event.ShouldShowStartRacePopup() ? StartPopupVariant::Start : StartPopupVariant::End;
        return services.life->New<FSCompetitiveBurstEventStartPopup>(services, variant, /*automatic*/ false, event);
    }
};

const engine::Registered<FICompetitiveBurstMedallion> s_raceMedallionInput;

}  // namespace

CompetitiveBurstMedallionView::CompetitiveBurstMedallionView(LeaderboardMedallionMono& mono, CompetitiveBurstEvent& event,
                                                             world::WorldSceneServices& services)
    : LeaderboardMedallionView(mono, event, services), m_races(event), m_inRace(event.RaceModule().InRace()) {
    event.OnNotificationUpdate.Add(this, &CompetitiveBurstMedallionView::UpdateNotificationVisibility);
    event.OnRankUpdated.Add(this, &CompetitiveBurstMedallionView::UpdateRankLabel);
    event.OnRaceStateChanged.Add(this, &CompetitiveBurstMedallionView::UpdateRaceState);
    UpdateNotificationVisibility();
    UpdateRankLabel(event.GetRankInLeaderboard());
}

engine::DateTime CompetitiveBurstMedallionView::EndTime() const {
    return m_inRace ? m_races->RaceModule().EndTime() : m_races->GetLastTimeRaceCanStart();
}

}  // namespace events
