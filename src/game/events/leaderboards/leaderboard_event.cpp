#include "game/events/leaderboards/leaderboard_event.h"

#include "engine/data/fields.h"
#include "game/account/progress/match_game_manager_service.h"
#include "services/backend/game_manager_service.h"
#include "services/events/content/built_in_proxies.h"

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
    m_game.matchGameManager.OnMatchResultEvent.Add(this, &LeaderboardEvent::OnMatchResult);
}

const engine::OrderedSet<std::string>& LeaderboardEvent::CollectableIds() const {
    static const engine::OrderedSet<std::string> k_none;
    const auto items = GetComponentProxyByType<ComponentProxyCollectableItems>();
    return items ? items->CollectableItemsIds() : k_none;
}

int LeaderboardEvent::GetTotalProgress() const {
    int sum = 0;
    for (const auto& [id, count] : GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems) {
        if (CollectableIds().Contains(id)) sum = SaturatedSum(sum, count);
    }
    return sum;
}

int LeaderboardEvent::GetTotalPendingProgress() const {
    int sum = 0;
    for (const std::string& id : CollectableIds()) sum = SaturatedSum(sum, Inbox().GetPendingAmountOfType(id));
    return sum;
}

int LeaderboardEvent::GetTotalRawUnmodifiedPendingProgress() const {
    const int factor = ProgressFactor();
    return factor == 0 ? 0 : GetTotalPendingProgress() / factor;
}

void LeaderboardEvent::TryConsumeProgressChangeMessage() {
    for (const std::string& id : CollectableIds()) Inbox().ConsumeAllNotificationsOfType(id);
}

bool LeaderboardEvent::CanShowMedallion() const {
    return StateCategory() == EventStateCategory::Active || StateCategory() == EventStateCategory::Ending;
}

void LeaderboardEvent::EnterScore(EventService::Scores& scores) const {
    Service().UpdateLeaderboardScores(scores, {{m_progressCollectibleId, GetTotalProgress()}});
}

void LeaderboardEvent::RememberRegisteredId(std::string& gmIdFirstRegisteredWith) const {
    if (gmIdFirstRegisteredWith.empty()) gmIdFirstRegisteredWith = Service().Setup().gameManagerService.Id();
}

void LeaderboardEvent::OnTerminated() {
    m_game.matchGameManager.OnMatchStartEvent.Remove(this, &LeaderboardEvent::OnMatchStart);
    m_game.matchGameManager.OnMatchResultEvent.Remove(this, &LeaderboardEvent::OnMatchResult);
    OnEventTerminated();
}

}  // namespace events
