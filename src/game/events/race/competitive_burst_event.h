#pragma once

#include "game/events/core/collecting_events.h"
#include "game/events/leaderboards/leaderboard_event.h"
#include "game/events/race/race_module.h"

namespace account {
class ISaveRequester;
}

namespace backend {
enum class ResponseType;
}

namespace events {

class CompetitiveRaceLeaderboardModule;
class RaceLeaderboardRegistrationModule;
class RaceRewardsModule;

struct CompetitiveBurstEventComponentView : ComponentWithData<CompetitiveBurstEventComponentView> {
    static constexpr const char* typeAndVersion = "competitive-burst-event-view-v1";

    struct DataModel : LeaderboardEventTextIds {
        DataModel() : LeaderboardEventTextIds(/*linesOfHowToPlay*/ 4) {}

        bool ShouldGiveInfiniteLivesOnRaceStartRel = false;
        int RaceDurationRel = 0;  // seconds
        int RacesPerDayRel = 0;
        int RaceCooldownRel = 0;  // seconds
        int MinUsersToStartRel = 0;
        std::string startLabelRel, singleLabelRel, multiLabelRel;

        void Describe(engine::Fields& f);
    } data;
};

class CompetitiveBurstEventComponentProxy : public EventViewProxy<CompetitiveBurstEventComponentView> {
public:
    using EventViewProxy::EventViewProxy;

    bool ShouldGiveInfiniteLivesOnRaceStart() const { return m_data.ShouldGiveInfiniteLivesOnRaceStartRel; }
    int RaceDuration() const { return m_data.RaceDurationRel; }
    int RacesPerDay() const { return m_data.RacesPerDayRel; }
    engine::TimeSpan RaceCooldown() const { return engine::TimeSpan::Seconds(m_data.RaceCooldownRel); }
    int MinUsersToStart() const { return m_data.MinUsersToStartRel; }

    std::string StartLabel() const { return Text(m_data.startLabelRel); }
    std::string SingleLabel() const { return Text(m_data.singleLabelRel); }
    std::string MultiLabel() const { return Text(m_data.multiLabelRel); }
};

// Short races against four other players, several a day. Won levels bring tokens, whose total stands on the event's main
// leaderboard; a race counts what each racer adds to it while the race runs.
class CompetitiveBurstEvent : public LeaderboardEvent,
                              public ICompetitiveBurstEvent,
                              public IEventConcludable,
                              public IEventWithModifiableCollectables,
                              public IEventNotificationsHandler,
                              public IRaceHost {
public:
    static constexpr const char* TypeAndVersion = "competitive-burst.event.kq.v2";
    static constexpr const char* EventName = "CompetitiveBurstEvent";
    static constexpr const char* k_progressCollectibleId = "burst-event-tokens";
    // In this state the event runs, but the player isn't on a leaderboard with enough others yet.
    static constexpr const char* k_registrationState = "registration-state";

    CompetitiveBurstEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                          WorldSceneEventStateBuilder conclusion, leaderboards::LeaderboardsService& leaderboardsService,
                          account::ISaveRequester& saveRequester, engine::Random& random);
    ~CompetitiveBurstEvent() override { MarkDead(); }  // ends a fetch of the leaderboard that still waits, as it uses the members

    const CompetitiveBurstEventComponentProxy& ComponentProxyEvent() const;
    CompetitiveBurstEventSaveData& GetEventSaveData() const override { return GetSavedDataOfType<CompetitiveBurstEventSaveData>(); }
    std::string EventNotificationID() const override { return EventName; }
    account::InventoryTypeEnum CurrencyType() const override { return account::InventoryTypeEnum::CompetitiveBurstEventToken; }
    events::MedallionCeremonyType MedallionCeremonyType() const override { return MedallionCeremonyType::CompetitiveBurstEvent; }
    // The event is introduced only after a level that was begun with races on offer.
    bool CanIntroduceEvent() const override;

    std::string GetObjectiveType() const override { return k_progressCollectibleId; }
    bool ShouldShowIndicatorInLevel() const override { return m_enteredLevelBeforeFreeze; }
    // The tokens that these items bring the player for his race; none in a level that he began outside of one.
    int GetCurrentLevelProgress(const ItemAmounts& collectedItems) const;
    void CollectItemsWithModifications(const ItemAmounts& collectedItems) override;
    void UpdateScores(EventService::Scores& scores) const override { EnterScore(scores); }

    // The event's races. None is offered that couldn't finish before the event does.
    events::RaceModule& RaceModule() const { return *m_raceModule; }
    int RaceIndex() const { return GetEventSaveData().RaceIndex; }
    int RaceDuration() const { return ComponentProxyEvent().RaceDuration(); }
    bool RacesStartWithInfiniteLives() const { return ComponentProxyEvent().ShouldGiveInfiniteLivesOnRaceStart(); }
    engine::DateTime GetLastTimeRaceCanStart() const { return EndTime() - engine::TimeSpan::Seconds(RaceDuration()); }
    bool HasEnoughTimeToStartNewRace() const { return UtcNow() < GetLastTimeRaceCanStart(); }
    // Whether the player could race now: he isn't racing, and has neither to wait nor too little time.
    bool IsRaceOnOffer() const { return ShouldShowStartRacePopup() && !m_raceModule->OnCooldown(); }
    // Whether the player has no rivals yet. They come with his first win, when enough others have won, too.
    bool IsWaitingForRivals() const { return IsIn(k_registrationState); }
    // Whether the player has won, but it isn't known yet, since the game was started, whether enough others have.
    bool IsWaitingForRanks() const { return IsWaitingForRivals() && HasProgressInEvent() && !m_mainLeaderboard; }
    // Begins a race. False when none may begin now; nothing changes then.
    bool EnterRace();
    // Whether a race's result is to be shown. It comes by itself, for the next race waits until the player has seen it.
    bool CanConcludeEvent() const override { return m_raceModule->InFinishedRace() && !IsWaitingForLeaderboardToFreeze(); }
    void MarkEventAsConcluded() override;
    const WorldSceneEventStateBuilder& ConclusionFlowStateBuilder() const override { return m_conclusionFlowStateBuilder; }
    engine::Listeners<bool> OnRaceStateChanged;  // whether the player is in a race

    const events::LeaderboardScores& LeaderboardScores() const override { return m_raceModule->RaceLeaderboard(); }
    const ILeaderboardRewardProvider& RankRewards() const override;
    // The player's rank in the race; -1 outside of one.
    int GetRankInLeaderboard() const override { return m_raceModule->InRace() ? m_raceModule->GetLocalUserRank() : -1; }

    bool CanShowMedallion() const override;
    bool ShouldShowStartRacePopup() const { return !m_raceModule->InRace() && HasEnoughTimeToStartNewRace(); }
    bool ShouldShowActiveRacePopup() const { return m_raceModule->InActiveRace(); }
    bool ShouldShowEndRacePopup() const { return m_raceModule->InFinishedRace(); }
    bool IsWaitingForLeaderboardToFreeze() const;
    bool HasEndedRaceWithClaimableReward() const { return m_raceModule->InFinishedRace() && RewardOfRank(); }
    bool GetNotificationVisibility() const { return !m_raceModule->InRace() || HasEndedRaceWithClaimableReward(); }
    engine::Listeners<> OnNotificationUpdate;

    // The event is complete when its time is up. A player who could still have raced is told so, and the event waits for that
    // popup.
    bool HasCompleted() const override { return IsDefaultEventEnded(); }
    bool ShouldWaitForEndedPopup() const;
    void MarkEventEndPopupShown();

    // The debug pages use the next two.
    void ResetExtraSaveData() override;
    void DebugForceLocalLeaderboardSync() { UpdateLocalPlayerScoreWithLocalScoreIfRequired(); }

protected:
    void OnDataUpdated() override;
    void RegisterModules() override;
    void RegisterStates() override;
    void OnInitialise() override { MarkEventEndPopupShown(); }

private:
    Settings RaceSettings() const override;
    engine::DateTime RacesBeginAt() const override { return StartTime(); }
    void OnRaceFinished() override;

    void OnMatchStart() override;
    void OnMatchResult(const match_scene::MatchResultData& result) override;
    void OnConnectResult(backend::ResponseType result);

    bool IsIn(std::string_view stateId) const { return CurrentState() && CurrentState()->Id == stateId; }
    bool CanBeginRegistration() const;
    bool CanBecomeActive() const;
    // Whether the event can end. It waits for the level that the player is in, which may still count for the last race.
    bool CanEnd() const {
        return m_raceModule->InRace() ? IsDefaultEventEnded() && !IsInLevel() : IsTimeCertain() && !HasEnoughTimeToStartNewRace();
    }
    bool CanTerminate() const { return CanEnd() && !m_raceModule->InRace() && !ShouldWaitForEndedPopup(); }
    void OnActiveStateEntered();
    void OnEndingStateEntered();

    void PollLeaderboard();
    engine::Task<> FetchLeaderboard();
    bool IsLongAgo(engine::DateTime asked) const;
    void TakeMainLeaderboard(events::LeaderboardScores scores, engine::DateTime asked);
    void UpdateLocalPlayerScoreWithLocalScoreIfRequired();

    const WorldSceneEventStateBuilder m_conclusionFlowStateBuilder;
    account::ISaveRequester& m_saveRequester;
    engine::Random& m_random;
    engine::Maybe<events::RaceModule> m_raceModule;
    engine::Maybe<RaceRewardsModule> m_raceRewardsModule;
    engine::Maybe<CompetitiveRaceLeaderboardModule> m_leaderboardModule;
    engine::Maybe<RaceLeaderboardRegistrationModule> m_registrationModule;

    std::optional<events::LeaderboardScores> m_mainLeaderboard;  // the main leaderboard as the last successful fetch has brought it
    engine::DateTime m_mainLeaderboardAsked;
    engine::DateTime m_nextFetchTime;
    bool m_isFetching = false;
    bool m_hasEnteredLevelWhileActive = false;
    bool m_enteredLevelBeforeFreeze = false;
};

}  // namespace events
