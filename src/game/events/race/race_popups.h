#pragma once

#include "game/events/leaderboards/leaderboard_popups.h"
#include "game/events/race/competitive_burst_event.h"

namespace events {

using FSCompetitiveBurstEventPopup = FSLeaderboardEventPopup<CompetitiveBurstEvent, analytics::GameEventType::CompetitiveBurstEvent>;

// Invites to a race, or tells that there are no more.
class FSCompetitiveBurstEventStartPopup : public FSCompetitiveBurstEventPopup {
public:
    using Variant = StartPopupVariant;

    FSCompetitiveBurstEventStartPopup(world::WorldSceneServices& services, Variant variant, bool automatic, CompetitiveBurstEvent& event);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return m_isAutomatic ? "OpenedAutomatically" : "EventMedallion"; }
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Close();
    void OnEndTimeReached();
    void StartRace();

    const Variant m_variant;
    const bool m_isAutomatic;
    bool m_endReachedNotified;
};

// Shows the racers, their scores and what each place would win.
class FSCompetitiveBurstEventMainPopup : public FSCompetitiveBurstEventPopup {
public:
    FSCompetitiveBurstEventMainPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);

protected:
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Close();

    std::string m_outcome;
};

class FSCompetitiveBurstEventHowToPlayPopup : public framework::Closable<FSCompetitiveBurstEventPopup> {
public:
    FSCompetitiveBurstEventHowToPlayPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);

protected:
    void StateEntry_Detaching() override;
};

// Shows the result. However this popup is left, the race is over then: its template offers no "Close" beside a reward.
class FSCompetitiveBurstEventRaceEndedPopup : public FSCompetitiveBurstEventPopup {
public:
    FSCompetitiveBurstEventRaceEndedPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);

protected:
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    ProcessResult ClaimReward();
    void EndRace();

    std::string m_outcome;
};

}  // namespace events
