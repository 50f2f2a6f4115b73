#include "game/events/leaderboards/leaderboard_event.h"

#include "engine/data/fields.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "services/backend/game_manager_service.h"

namespace events {

void LeaderboardEventTextIds::Describe(engine::Fields& f) {
    static constexpr std::array k_howToPlayNames{"howToPlay1Rel", "howToPlay2Rel", "howToPlay3Rel", "howToPlay4Rel", "howToPlay5Rel"};
    f("titleLabelRel", titleLabelRel)("eventIntroLabelRel", eventIntroLabelRel)("eventOverIntroLabelRel", eventOverIntroLabelRel);
    f("loseLabelRel", loseLabelRel)("rankLabelRel", rankLabelRel)("rewardLabelRel", rewardLabelRel)("finalRewardLabelRel",
                                                                                                    finalRewardLabelRel);
    for (std::size_t i = 0; i < howToPlayRels.size(); ++i) f(k_howToPlayNames.at(i), howToPlayRels[i]);
}

LeaderboardEvent::LeaderboardEvent(std::string eventName, std::string progressCollectibleId, EventService& eventService,
                                   const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                                   leaderboards::LeaderboardsService& leaderboardsService)
    : LevelEvent(std::move(eventName), eventService, game, std::move(introduction)),
      m_leaderboardsService(leaderboardsService),
      m_progressCollectibleId(std::move(progressCollectibleId)) {
    m_game.matchGameManager.OnMatchStartEvent.Add(this, &LeaderboardEvent::OnMatchStart);
    m_game.matchGameManager.OnMatchCancelledEvent.Add(this, &LeaderboardEvent::OnMatchCancelled);
    m_game.matchGameManager.OnMatchResultEvent.Add(this, &LeaderboardEvent::OnMatchResult);
}

int LeaderboardEvent::GetTotalRawUnmodifiedPendingProgress() const {
    const int factor = RewardFactor();
    return factor == 0 ? 0 : GetTotalPendingProgress() / factor;
}

// Enters the event's points only while it is active: the service gives them to whichever event of this kind is active, and that may
// be the next run.
void LeaderboardEvent::EnterScore(EventService::Scores& scores) const {
    if (StateCategory() == EventStateCategory::Active)
        Service().UpdateLeaderboardScores(scores, {{m_progressCollectibleId, GetTotalProgress()}});
}

void LeaderboardEvent::RememberRegisteredId(std::string& gmIdFirstRegisteredWith) const {
    if (gmIdFirstRegisteredWith.empty()) gmIdFirstRegisteredWith = Service().Setup().gameManagerService.Id();
}

void LeaderboardEvent::OnTerminated() {
    m_game.matchGameManager.OnMatchStartEvent.Remove(this, &LeaderboardEvent::OnMatchStart);
    m_game.matchGameManager.OnMatchCancelledEvent.Remove(this, &LeaderboardEvent::OnMatchCancelled);
    m_game.matchGameManager.OnMatchResultEvent.Remove(this, &LeaderboardEvent::OnMatchResult);
    OnEventTerminated();
}

}  // namespace events
