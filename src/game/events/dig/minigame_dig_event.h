#pragma once

#include "game/events/dig/minigame_dig_modules.h"

namespace events {

// The player digs for the pieces of a railway, and pays a token for each cover that he takes away. A stage whose pieces are all
// found pays its reward.
class MinigameDigEvent : public TokenEvent {
public:
    static constexpr const char* TypeAndVersion = "minigame-dig.event.kq.v1";
    static constexpr const char* EventName = "MinigameDigEvent";
    static constexpr const char* k_progressCollectibleId = "minigame-dig-tokens";
    static constexpr const char* k_stageCompleteFormulaName = "formula-stage-complete-goal";

    MinigameDigEvent(EventService& eventService, const LevelEventServices& game, GameInventoryEventCurrencyHandler waitingTokens);

    // The event's texts. Content without a view has empty ones.
    const MinigameDigEventComponentProxy& ComponentProxyEvent() const;
    bool HasPlayed() const override { return GetEventCurrencySpent() > 0; }
    std::string LoseLabel() const override { return ComponentProxyEvent().LoseLabel(); }
    account::InventoryTypeEnum CurrencyType() const override { return account::InventoryTypeEnum::MinigameDigToken; }
    events::MedallionCeremonyType MedallionCeremonyType() const override { return MedallionCeremonyType::MinigameDigEvent; }
    // The tutorial introduces the dig, so nothing else has to.
    bool CanIntroduceEvent() const override { return false; }

    events::MinigameDigRevealModule& MinigameDigRevealModule() const { return *m_revealModule; }
    MinigameDigEventSaveData& GetSaveData() const { return GetSavedDataOfType<MinigameDigEventSaveData>(); }
    int GetNumStages() const { return m_eventPayload.Stages.Count(); }
    int GetCompletedStages() const { return GetSaveData().CompletedStages; }
    // The stage's goal, counted in covers.
    int GetGoalForCurrentStage() const { return m_eventPayload.Stages[m_revealModule->ShownStageIndex()].TotalCovers(); }
    int GetProgressForCurrentStage() const {
        return HasCompleted() ? GetGoalForCurrentStage() : GetSaveData().CurrentCoversRevealed.Count();
    }
    int GetEventCurrencySpent() const { return GetSaveData().EventCurrencySpent; }
    bool HasCompleted() const override { return m_revealModule && m_revealModule->AreAllStagesRevealed(); }
    // Whether tokens go to this event. After its time they do so only while the player is still digging: he may never come for his
    // last chance.
    bool IsCollecting() const override {
        return TokenEvent::IsCollecting() && !HasCompleted() && (IsMainPopupOpen || !IsDefaultEventEnded());
    }
    void ResetExtraSaveData() override;

    const events::MinigameDigRewardsModule& MinigameDigRewardsModule() const { return *m_rewardsModule; }
    // All rewards in the order of their goals.
    engine::List<RewardPtr> GetAllRewards() const;
    RewardPtr GetGrandPrizeReward() const { return Rewards().empty() ? nullptr : Rewards().back(); }
    // The goal whose reward comes next; -1 when all are claimed.
    int GoalIndexForNextClaimableReward() const;

protected:
    const LevelCurrencyPayload& LevelCurrency() const override { return m_eventPayload; }
    void OnDataUpdated() override;
    void RegisterModules() override;
    void RegisterStates() override;
    void RegisterRuleFunctions() override;
    void DeregisterRuleFunctions() override { RemoveStepRule(k_stageCompleteFormulaName); }
    void OnInitialise() override { MakeSequential(); }

private:
    void MakeSequential();
    void OnActiveState();
    void AddLastChanceNotificationIfRequired();
    void OnTerminated();

    const GameInventoryEventCurrencyHandler m_waitingTokens;
    MinigameDigEventPayload m_eventPayload;
    const MinigameDigEventComponentProxy m_proxyWithoutView{*this};
    engine::Maybe<events::MinigameDigRevealModule> m_revealModule;
    engine::Maybe<events::MinigameDigRewardsModule> m_rewardsModule;
};

}  // namespace events
