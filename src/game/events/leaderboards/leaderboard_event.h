#pragma once

#include "game/events/core/level_event.h"
#include "game/events/leaderboards/leaderboard_score_sending_service.h"
#include "services/events/leaderboards/leaderboard_rewards_module.h"
#include "services/events/leaderboards/leaderboard_task_runners.h"

namespace match_scene {
struct MatchResultData;
}

namespace events {

// Gives an event's texts, whose ids the view component in its content names.
template <class View>
class EventViewProxy : public ComponentProxy, public IComponentProxy {
public:
    explicit EventViewProxy(Event& parentEvent)
        : ComponentProxy(parentEvent), m_data(parentEvent.TryGetFirstComponentByType<View>()->data) {}

    std::string TitleLabel() const override { return Text(m_data.titleLabelRel); }
    // The description on the start popup, before the event and after it.
    std::string EventIntroLabel() const { return Text(m_data.eventIntroLabelRel); }
    std::string EventOverIntroLabel() const { return Text(m_data.eventOverIntroLabelRel); }
    // What a player reads who is about to give a level up.
    std::string LoseLabel() const { return Text(m_data.loseLabelRel); }
    // The headings of the result, and the title of its ceremony.
    std::string RankLabel() const { return Text(m_data.rankLabelRel); }
    std::string RewardLabel() const { return Text(m_data.rewardLabelRel); }
    std::string FinalRewardLabel() const { return Text(m_data.finalRewardLabelRel); }
    engine::List<std::string> HowToPlay() const {
        engine::List<std::string> lines;
        for (const std::string& id : m_data.howToPlayRels) lines.Add(Text(id));
        return lines;
    }

protected:
    std::string Text(std::string_view id) const { return ParentEvent().GetLocalisedText(id); }

    const typename View::DataModel m_data;
};

// The ids of the texts that all events with a leaderboard have.
struct LeaderboardEventTextIds {
    explicit LeaderboardEventTextIds(std::size_t linesOfHowToPlay) : howToPlayRels(linesOfHowToPlay) {}

    std::string titleLabelRel, eventIntroLabelRel, eventOverIntroLabelRel, loseLabelRel, rankLabelRel, rewardLabelRel, finalRewardLabelRel;
    std::vector<std::string> howToPlayRels;

    void Describe(engine::Fields& f);
};

// Base of the events in which won levels bring points, and the points a place among other players.
class LeaderboardEvent : public LevelEvent, public IEventMedallionCeremonyHandler, public IExtraSaveDataReset {
public:
    static constexpr int k_updateInterval = 60;  // seconds between two fetches of the leaderboard

    // The points are the collectable item with this id, which is the type of the score as well.
    LeaderboardEvent(std::string eventName, std::string progressCollectibleId, EventService& eventService, const LevelEventServices& game,
                     WorldSceneEventStateBuilder introduction, leaderboards::LeaderboardsService& leaderboardsService);

    std::string GetObjectiveType() const override { return m_progressCollectibleId; }
    virtual int GetTotalProgress() const { return GetTotalCollected(); }
    bool HasProgressInEvent() const { return GetTotalProgress() > 0; }

    // Enters the score under the id that the backend keeps it by.
    virtual void UpdateScores(EventService::Scores& scores) const = 0;

    // The leaderboard that the event's popups list, and the rewards that they show beside its places.
    virtual const events::LeaderboardScores& LeaderboardScores() const = 0;
    virtual const ILeaderboardRewardProvider& RankRewards() const = 0;
    // The player's rank; below 1 when he has none.
    virtual int GetRankInLeaderboard() const = 0;
    virtual RewardPtr RewardOfRank() const { return RankRewards().TryGetRewardForRank(GetRankInLeaderboard()); }
    engine::Listeners<int> OnRankUpdated;

    // Points that the player hasn't seen arrive.
    int GetTotalPendingProgress() const { return GetTotalUnseen(); }
    bool HasPendingProgress() const override { return GetTotalPendingProgress() > 0; }
    int GetTotalRawUnmodifiedPendingProgress() const override;
    void TryConsumeProgressChangeMessage() override { MarkCollectedAsSeen(); }
    std::string RewardContext() const override { return GetName(); }

    engine::Listeners<> OnEventTerminated;  // removes the event's medallion

protected:
    void EnterScore(EventService::Scores& scores) const;
    // Keeps the player's id, once. He may become another player later, and his entry is found by this id then.
    void RememberRegisteredId(std::string& gmIdFirstRegisteredWith) const;

    // Throws for content without a view or without anything to collect, which is of no use. Called in OnDataUpdated.
    template <class Proxy>
    void RequireContent() const {
        if (!GetComponentProxyByType<Proxy>()) throw engine::DataError("The event needs its view component.");
        if (CollectableIds().empty()) throw engine::DataError("The event needs a collectable item.");
    }

    virtual void OnMatchStart() {}
    virtual void OnMatchCancelled() {}
    virtual void OnMatchResult(const match_scene::MatchResultData& result) = 0;
    // Called when the event enters its last state.
    virtual void OnTerminated();

    leaderboards::LeaderboardsService& m_leaderboardsService;

private:
    const std::string m_progressCollectibleId;
};

}  // namespace events
