#include "game/events/dig/minigame_dig_event.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace events {

MinigameDigEvent::MinigameDigEvent(EventService& eventService, const LevelEventServices& game,
                                   GameInventoryEventCurrencyHandler waitingTokens)
    : TokenEvent(EventName, k_progressCollectibleId, eventService, game, WorldSceneEventStateBuilder({})),
      m_waitingTokens(std::move(waitingTokens)) {}

void MinigameDigEvent::OnDataUpdated() {
    TokenEvent::OnDataUpdated();
    if (!m_rewardsModule) return;
    MakeSequential();
    m_rewardsModule->Reinitialise();
}

void MinigameDigEvent::MakeSequential() {
    if (Progress().TryEnableSequentialGoalsAndRewards(/*goalsAndRewardsShouldMatch*/ true)) return;
    foundation::LogUtils::WarningLog("Minigame Dig Event " + GetName() + " could not be sequentialized for performance");
}

void MinigameDigEvent::RegisterModules() {
    m_eventPayload = CustomPayloadTo<MinigameDigEventPayload>();
    if (m_eventPayload.Stages.empty()) throw engine::DataError("A dig needs a stage.");
    for (const MinigameDigStageData& stage : m_eventPayload.Stages) stage.Validate();

    m_rewardsModule = AddModule<events::MinigameDigRewardsModule>(Rewards());
    m_revealModule = AddModule<events::MinigameDigRevealModule>(
        m_eventPayload, [this]() -> auto& { return GetSaveData(); }, *this, static_cast<int>(StartTime().ToUnixSeconds()));
    TokenEvent::RegisterModules();
}

void MinigameDigEvent::RegisterRuleFunctions() {
    AddStepRule(k_stageCompleteFormulaName, events::MinigameDigRewardsModule::k_ruleType, [this] { return GetCompletedStages(); });
}

void MinigameDigEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    constexpr const char* k_completeStateId = "CompleteState";
    AddInitialState(
        Ids::LoadingStateId, Loading,
        {{Ids::TerminatedStateId, [this] { return HasNothingLeft(); }}, {Ids::ActiveStateId, [this] { return CanStartEvent(); }}});
    AddState(Ids::ActiveStateId, Active,
             {{k_completeStateId, [this] { return HasCompleted(); }}, {Ids::EndingStateId, [this] { return IsDefaultEventEnded(); }}},
             {.onEnter = [this] { OnActiveState(); }});
    AddState(k_completeStateId, Ending, {{Ids::TerminatedStateId, [this] { return HasCompleted() && !IsMainPopupOpen; }}});
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return CanTerminate(); }}},
             {.onEnter = [this] { AddLastChanceNotificationIfRequired(); }, .onUpdate = [this] { MakeWay(); }});
    AddState(Ids::TerminatedStateId, Terminated, {}, {.onEnter = [this] { OnTerminated(); }});
}

void MinigameDigEvent::OnActiveState() {
    const bool isFirstTime = !std::exchange(GetSaveData().IsInitialCurrencyAwarded, true);
    if (isFirstTime && GetEventCurrency() <= 0) UpdateCurrency(m_eventPayload.InitialEventCurrency);
    // The tokens that wait in the inventory aren't for an event that is over, which goes through this state again at every start.
    if (TakesWaitingTokens()) m_waitingTokens.ConsumeEventCurrencyFromGameInventory(*this);
}

void MinigameDigEvent::AddLastChanceNotificationIfRequired() {
    if (!HasCompleted() && GetEventCurrency() > 0) AddLastChanceNotification();
}

// A player who has found everything may have spades left that he has paid for. They go back to the inventory, from which the next
// dig takes them.
void MinigameDigEvent::OnTerminated() {
    if (HasCompleted()) m_waitingTokens.ReturnEventCurrencyToGameInventory(*this);
    OnEventTerminated();
}

const MinigameDigEventComponentProxy& MinigameDigEvent::ComponentProxyEvent() const {
    const auto proxy = GetComponentProxyByType<MinigameDigEventComponentProxy>();
    return proxy ? *proxy : m_proxyWithoutView;
}

void MinigameDigEvent::ResetExtraSaveData() {
    GetSaveData().CompletedStages = 0;
    GetSaveData().CurrentCoversRevealed.Clear();
}

engine::List<RewardPtr> MinigameDigEvent::GetAllRewards() const {
    engine::List<RewardPtr> rewards;
    for (const GoalPtr& goal : Goals()) {
        const auto reward = std::ranges::find_if(Rewards(), [&](const RewardPtr& one) { return one->GetGoals().Contains(goal); });
        if (reward != Rewards().end()) rewards.Add(*reward);
    }
    return rewards;
}

int MinigameDigEvent::GoalIndexForNextClaimableReward() const {
    const engine::List<RewardPtr> rewards = GetAllRewards();
    const auto open = std::ranges::find_if_not(rewards, &Reward::IsClaimed);
    return open == rewards.end() ? -1 : static_cast<int>(open - rewards.begin());
}

}  // namespace events
