#pragma once

#include "game/events/leaderboards/leaderboard_popups.h"
#include "game/events/race/competitive_burst_event.h"

namespace events {

using FSCompetitiveBurstEventPopup = FSLeaderboardEventPopup<CompetitiveBurstEvent, analytics::GameEventType::CompetitiveBurstEvent>;

// Invites to a race, or tells that there are no more.
class FSCompetitiveBurstEventStartPopup
    : public framework::Screen<FSCompetitiveBurstEventPopup, framework::LoadedWhenNeeded<class FMCompetitiveBurstEventStartPopup>> {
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
    void GoToLevel();

    const Variant m_variant;
    const bool m_isAutomatic;
    bool m_endReachedNotified;
};

// What the popups of a race that runs or is over have in common: analytics hear how one was left.
class FSRacePopup : public FSCompetitiveBurstEventPopup {
protected:
    FSRacePopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event, analytics::EventInteractionContext context)
        : FSLeaderboardEventPopup(services, event), m_context(context) {}

    void StateEntry_Detaching() override;

    std::string m_outcome;

private:
    const analytics::EventInteractionContext m_context;
};

// Shows the racers, their scores and what each place would win.
class FSCompetitiveBurstEventMainPopup
    : public framework::Screen<FSRacePopup, framework::LoadedWhenNeeded<class FMCompetitiveBurstEventMainPopup>> {
public:
    FSCompetitiveBurstEventMainPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Close();
};

class FSCompetitiveBurstEventHowToPlayPopup
    : public framework::Screen<framework::Closable<FSRacePopup>, framework::LoadedWhenNeeded<class FMCompetitiveBurstEventHowToPlayPopup>> {
public:
    FSCompetitiveBurstEventHowToPlayPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);
};

// Shows the result. However this popup is left, the race is over then: its template offers no "Close" beside a reward.
class FSCompetitiveBurstEventRaceEndedPopup
    : public framework::Screen<WithRankResult<FSRacePopup>, framework::LoadedWhenNeeded<class FMCompetitiveBurstEventRaceEndedPopup>> {
public:
    FSCompetitiveBurstEventRaceEndedPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    ProcessResult ClaimReward();
    void EndRace();
};

}  // namespace events
