#include "game/events/reward_track/reward_track_event.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/events/reward_items.h"
#include "services/events/content/built_in_proxies.h"

namespace events {

static constexpr const char* k_eventDiscardedId = "EventDiscarded";

static int Multiplied(int count, int factor) { return engine::SaturatedSum(std::int64_t{count} * factor, 0); }

std::string RewardTrackUITypeUtils::NameForUIType(const std::string& templateName, RewardTrackUiType type) {
    switch (type) {
        case RewardTrackUiType::HatCollector: return templateName;
        case RewardTrackUiType::PropellerPursuit: return templateName + "_PropellerPursuit";
    }
    throw engine::Error("Unknown RewardTrackUiType: " + std::to_string(static_cast<int>(type)));
}

void RewardTrackEventComponentView::DataModel::Describe(engine::Fields& f) {
    f("ObjectiveTypeRel", ObjectiveTypeRel)("eventInfoLabelRel", eventInfoLabelRel)("rewardLoseLabelRel", rewardLoseLabelRel);
    f("loseLabelRel", loseLabelRel)("titleLabelRel", titleLabelRel);
}

RewardTrackEventComponentProxy::RewardTrackEventComponentProxy(Event& parentEvent) : ComponentProxy(parentEvent) {
    if (const auto view = parentEvent.TryGetFirstComponentByType<RewardTrackEventComponentView>()) m_textIds = view->data;
}

RewardTrackEvent::RewardTrackEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                                   account::RewardHandler& rewardHandler)
    : LevelEvent(k_eventName, eventService, game, std::move(introduction)),
      m_ceremonyHandler(std::make_unique<RewardTrackMedallionCeremonyHandler>(*this, rewardHandler)) {
    m_game.matchGameManager.OnMatchStartEvent.Add(this, &RewardTrackEvent::OnMatchStart);
    m_game.matchGameManager.OnMatchCancelledEvent.Add(this, &RewardTrackEvent::OnMatchCancelled);
    m_game.matchGameManager.OnMatchResultEvent.Add(this, &RewardTrackEvent::OnMatchResult);
}

void RewardTrackEvent::OnDataUpdated() {
    if (CollectableIds().empty()) throw engine::DataError("A reward track needs a collectable item.");
    if (!Progress().TryEnableSequentialGoalsAndRewards(/*goalsAndRewardsShouldMatch*/ true)) {
        foundation::LogUtils::WarningLog("Reward Track Event " + GetName() + " could not be sequentialized for performance");
    }
    m_rewardsOfGoals.clear();
    for (const GoalPtr& goal : Goals()) {
        const auto reward = std::ranges::find_if(Rewards(), [&](const RewardPtr& one) { return one->GetGoals().Contains(goal); });
        m_rewardsOfGoals.Add(reward == Rewards().end() ? nullptr : *reward);
    }
}

void RewardTrackEvent::RegisterRuleFunctions() {
    Rules().AddProgressEvaluator(RuleFunctions::ConstantFunctionType, Id(), [this] { return GetTotalProgress(); });
}

void RewardTrackEvent::DeregisterRuleFunctions() { Rules().RemoveProgressEvaluator(RuleFunctions::ConstantFunctionType, Id()); }

void RewardTrackEvent::Release() {
    m_ceremonyHandler->MarkDead();
    LevelEvent::Release();
}

const RewardTrackEventComponentProxy& RewardTrackEvent::ComponentProxyEvent() const {
    const auto proxy = GetComponentProxyByType<RewardTrackEventComponentProxy>();
    return proxy ? *proxy : m_proxyWithoutView;
}

std::string RewardTrackEvent::GetObjectiveType() const { return CollectableIds().empty() ? std::string() : CollectableIds()[0]; }

void RewardTrackEvent::OnMatchResult(const match_scene::MatchResultData& result) {
    if (result.outcome != match_scene::MatchOutcome::Won) m_inLevel = false;
}

int RewardTrackEvent::GetCurrentLevelProgress(const ItemAmounts& destroyedEntityStats) const {
    int sum = 0;
    for (const auto& [id, count] : destroyedEntityStats) {
        if (CollectableIds().Contains(id)) sum = engine::SaturatedSum(sum, count);
    }
    return Multiplied(sum, RewardFactor());
}

void RewardTrackEvent::CollectItemsWithModifications(const ItemAmounts& collectedItems) {
    for (const auto& [id, count] : collectedItems) CollectItemById(id, Multiplied(count, RewardFactor()));
    m_inLevel = false;
}

std::optional<int> RewardTrackEvent::ThresholdOf(int goalIndex) const {
    if (goalIndex < 0 || goalIndex >= Goals().Count() || Goals()[goalIndex]->Rules.empty()) return std::nullopt;
    return Goals()[goalIndex]->Rules[0].TryGetRuleValue();
}

std::optional<int> RewardTrackEvent::TryFindGoalIndex(int totalProgress) const {
    for (int i = 0; i < Goals().Count(); ++i) {
        if (ThresholdOf(i) > totalProgress) return i;
    }
    return std::nullopt;
}

int RewardTrackEvent::LastCompletedThreshold() const {
    int threshold = 0;
    for (int i = 0; i < Goals().Count() && Goals()[i]->IsCompleted(); ++i) threshold = ThresholdOf(i).value_or(threshold);
    return threshold;
}

int RewardTrackEvent::CurrentGoalProgress() const {
    const auto banked = GetComponentProxyByType<ComponentProxyCollectableItems>()->TryGetCollectedItemValue(GetObjectiveType());
    return banked ? *banked - LastCompletedThreshold() : 0;
}

int RewardTrackEvent::NextGoalRequirement() const {
    const int open = static_cast<int>(std::ranges::find_if_not(Goals(), &Goal::IsCompleted) - Goals().begin());
    return ThresholdOf(open).value_or(ThresholdOf(GrandPrizeGoalIndex()).value_or(0)) - LastCompletedThreshold();
}

RewardPtr RewardTrackEvent::GetRewardForGoalIndex(int goalIndex) const {
    return goalIndex >= 0 && goalIndex < m_rewardsOfGoals.Count() ? m_rewardsOfGoals[goalIndex] : nullptr;
}

engine::List<inventory::ItemPtr> RewardTrackEvent::GetRewardItemsForGoalIndex(int goalIndex) const {
    const RewardPtr reward = GetRewardForGoalIndex(goalIndex);
    return reward ? RewardToItemBaseConverter::ToItemBaseArray(*reward) : engine::List<inventory::ItemPtr>();
}

int RewardTrackEvent::GoalIndexForNextClaimableReward() const {
    const auto open = std::ranges::find_if_not(Rewards(), &Reward::IsClaimed);
    return open == Rewards().end() ? -1 : static_cast<int>(open - Rewards().begin());
}

bool RewardTrackEvent::IsEnoughProgressReachedToClaimGrandPrize() const {
    const std::optional<int> threshold = ThresholdOf(GrandPrizeGoalIndex());
    return threshold && GetTotalProgress() >= *threshold;
}

bool RewardTrackEvent::HasRewardLeftForGoalIndex(int goalIndex) const {
    const RewardPtr reward = GetRewardForGoalIndex(goalIndex);
    return reward && !reward->IsClaimed();
}

bool RewardTrackEvent::IsRewardDueForGoalIndex(int goalIndex) {
    // The reward may have waited for the one that was claimed a moment ago.
    Progress().Update();
    const RewardPtr reward = GetRewardForGoalIndex(goalIndex);
    return reward && reward->IsClaimable();
}

void RewardTrackEvent::ClaimRewardForGoalIndex(int goalIndex) {
    if (const RewardPtr reward = GetRewardForGoalIndex(goalIndex)) reward->Claim();
}

engine::List<RewardPtr> RewardTrackEvent::TryClaimStandardRewards() {
    engine::List<RewardPtr> claimed;
    const RewardPtr grandPrize = GetGrandPrize();
    for (const RewardPtr& reward : engine::List(Rewards())) {
        if (!reward->IsClaimable() || (grandPrize && reward->Id == grandPrize->Id)) continue;
        claimed.Add(reward);
        reward->Claim();
        Update();
    }
    return claimed;
}

RewardPtr RewardTrackEvent::TryClaimGrandPrizeReward() {
    const RewardPtr grandPrize = GetGrandPrize();
    if (!grandPrize || !grandPrize->IsClaimable()) return nullptr;
    grandPrize->Claim();
    return grandPrize;
}

bool RewardTrackEvent::HasPendingProgress() const {
    return std::ranges::any_of(CollectableIds(), [this](const std::string& id) { return Inbox().HasPendingNotificationsOfType(id); });
}

void RewardTrackEvent::HandPendingProgressToCeremony(bool isPouchToFollow) {
    m_ceremonyHandler->IsPouchToFollow = isPouchToFollow;
    if (!m_ceremonyHandler->ProgressConsumed()) m_ceremonyHandler->CacheLastProgressChange(GetTotalRawUnmodifiedPendingProgress());
    TryConsumeProgressChangeMessage();
    // With nothing pending the track may end, so its grand prize is given now, and doesn't wait for a token that may never land.
    Progress().Update();
    m_ceremonyHandler->TryGrantGrandPrize();
}

void RewardTrackEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    const FSMTransition missed{Ids::TerminatedStateId, [this] { return CanTerminateFromLoadingOrAnnouncementStates(); }};
    // After a restart an event that is over runs through its states again, and must leave no medallion behind.
    const auto offerMedallion = [this] {
        m_wasOverAtStart = CanEnterEndedState();
        if (!m_wasOverAtStart) OnMedallionBecameAvailableEvent(Id());
    };
    AddInitialState(Ids::LoadingStateId, Loading, {{Ids::AnnouncementStateId, [this] { return CanEnterPromoteState(); }}, missed},
                    Telling(Ids::LoadingStateId));
    AddState(Ids::AnnouncementStateId, Announcement, {{Ids::ActiveStateId, [this] { return ReachedLevelForActive(); }}, missed},
             Telling(Ids::AnnouncementStateId));
    AddState(Ids::ActiveStateId, Active, {{Ids::EndingStateId, [this] { return CanEnterEndedState(); }}},
             Telling(Ids::ActiveStateId, offerMedallion));
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return Inbox().IsConsumed(k_eventDiscardedId); }}},
             Telling(Ids::EndingStateId, [this] { AddEventDiscardedNotification(); }));
    AddState(Ids::TerminatedStateId, Terminated, {}, Telling(Ids::TerminatedStateId, [this] { OnTerminated(); }));
}

FSMCallbacks RewardTrackEvent::Telling(const char* stateId, std::function<void()> onEnter) {
    const auto enter = [this, stateId, onEnter] {
        if (onEnter) onEnter();
        if (m_stateListener) m_stateListener->OnStateChanged(stateId);
    };
    const auto update = [this, stateId] {
        if (m_stateListener) m_stateListener->OnStateUpdated(stateId);
    };
    return {.onEnter = enter, .onUpdate = update};
}

bool RewardTrackEvent::CanTerminateFromLoadingOrAnnouncementStates() const {
    return m_game.gameData.IsAccountAvailable() && IsDefaultEventEnded() && !HasProgressInEvent() && !HasPendingProgress() &&
           !HasUnclaimedRewards();
}

bool RewardTrackEvent::CanEnterEndedState() const {
    return IsEventEnded() && !m_inLevel && GetTotalPendingProgress() <= 0 && !IsProgressBarToFill && !ProgressBarAnimating;
}

// Keeps a complete track until the ceremonies of the level that has completed it let it go. After a restart there are none, unless
// a reward is left.
void RewardTrackEvent::AddEventDiscardedNotification() {
    Inbox().AddNotification({k_eventDiscardedId, "HasSeenPopup"});
    if (!HasCompleted() || (m_wasOverAtStart && !HasUnclaimedRewards())) ConsumeEventDiscardNotifications();
}

void RewardTrackEvent::ConsumeEventDiscardNotifications() { Inbox().ConsumeNotification(k_eventDiscardedId); }

void RewardTrackEvent::OnTerminated() {
    m_game.matchGameManager.OnMatchStartEvent.Remove(this, &RewardTrackEvent::OnMatchStart);
    m_game.matchGameManager.OnMatchCancelledEvent.Remove(this, &RewardTrackEvent::OnMatchCancelled);
    m_game.matchGameManager.OnMatchResultEvent.Remove(this, &RewardTrackEvent::OnMatchResult);
    OnEventTerminated(HasCompleted());
}

}  // namespace events
