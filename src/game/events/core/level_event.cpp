#include "game/events/core/level_event.h"

#include "game/events/core/event_reward_cards.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/event_service.h"

namespace events {

bool HasReachedLevel(const Event& event, std::optional<int> level, const IGameDataModelProvider& gameData) {
    return !level || event.HasBegunForPlayer() || gameData.CurrentMainProgression() >= *level;
}

bool UniqueEventChecker::IsAnotherEventPresent(const Event& thisEvent, const std::function<bool(const Event&)>& isOfItsType) {
    const auto turn = [](const Event& event) { return std::tuple(event.IsMissed(), !event.HasBegunForPlayer(), event.StartTime()); };
    return std::ranges::any_of(thisEvent.Service().GetAllEvents(), [&](const auto& entry) {
        const Event& other = *entry.second;
        if (&other == &thisEvent || !isOfItsType(other) || other.StateCategory() == EventStateCategory::Terminated) return false;
        return other.StateCategory() != EventStateCategory::Loading || turn(other) < turn(thisEvent);
    });
}

bool UniqueEventChecker::IsTimeForNext(const Event& thisEvent) {
    return std::ranges::any_of(thisEvent.Service().GetAllEvents(), [&](const auto& entry) {
        const Event& other = *entry.second;
        const bool hasBegunSince = other.StartTime() > thisEvent.StartTime() && other.StartTime() < thisEvent.UtcNow();
        return typeid(other) == typeid(thisEvent) && hasBegunSince && !other.IsPast() && !other.IsMissed();
    });
}

bool LevelEvent::CanIntroduceEvent() const {
    return StateCategory() == EventStateCategory::Active && !IsDefaultEventEnded() &&
           Inbox().HasPendingNotificationsOfType(Notification::BuiltInTypes::EventStarted);
}

account::RewardCardPackPtr LevelEvent::TryGetPack(const std::string& name) const {
    const auto packs = GetModule<RewardCardDeckEventModule>();
    return packs ? packs->TryGetPack(name) : nullptr;
}

void LevelEvent::RegisterModules() {
    if (const auto payload = EventRewardCardPackPayload::TryGetRewardCardPackPayload(*this)) AddModule<RewardCardDeckEventModule>(*payload);
}

bool LevelEvent::CanEnterPromoteState() const { return IsDefaultEventStarted() && IsVisible() && IsAloneOfItsKind(); }

bool LevelEvent::IsAloneOfItsKind() const {
    return !UniqueEventChecker::IsAnotherEventPresent(*this, [this](const Event& other) { return typeid(other) == typeid(*this); });
}

bool LevelEvent::IsInLevel() const { return m_game.matchGameManager.IsInLevel(); }

bool LevelEvent::IsVisible() const {
    const auto criteria = GetComponentProxyByType<ComponentProxyCriteria>();
    return !criteria || HasReachedLevel(*this, criteria->TryGetVisibilityLevel(), m_game.gameData);
}

bool LevelEvent::ReachedLevelForActive() const {
    const auto criteria = GetComponentProxyByType<ComponentProxyCriteria>();
    return !criteria || HasReachedLevel(*this, criteria->TryGetRequiredLevel(), m_game.gameData);
}

const engine::OrderedSet<std::string>& LevelEvent::CollectableIds() const {
    static const engine::OrderedSet<std::string> k_none;
    const auto items = GetComponentProxyByType<ComponentProxyCollectableItems>();
    return items ? items->CollectableItemsIds() : k_none;
}

int LevelEvent::GetTotalCollected() const {
    int sum = 0;
    for (const auto& [id, count] : GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems) {
        if (CollectableIds().Contains(id)) sum = engine::SaturatedSum(sum, count);
    }
    return sum;
}

// The items that the player hasn't seen arrive. None once the event is over, as he never will: its medallion has gone, and the next
// run's isn't for them.
int LevelEvent::GetTotalUnseen() const {
    if (StateCategory() == EventStateCategory::Terminated) return 0;
    int sum = 0;
    for (const std::string& id : CollectableIds()) sum = engine::SaturatedSum(sum, Inbox().GetPendingAmountOfType(id));
    return sum;
}

void LevelEvent::MarkCollectedAsSeen() {
    for (const std::string& id : CollectableIds()) Inbox().ConsumeAllNotificationsOfType(id);
}

int LevelEvent::RewardFactor() const { return m_game.winStreak.ShouldDoubleRewards() ? m_game.winStreak.RewardMultiplier() : 1; }

}  // namespace events
