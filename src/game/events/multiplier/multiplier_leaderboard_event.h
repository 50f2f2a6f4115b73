#pragma once

#include "game/events/leaderboards/league_event.h"
#include "game/events/multiplier/multiplier_progress_module.h"

namespace events {

class ProgressRewardsModule;

struct MultiplierLeaderboardEventPayload {
    engine::List<int> MultiplierTiers;

    void Describe(engine::Fields& f);
};

struct MultiplierLeaderboardEventComponentView : ComponentWithData<MultiplierLeaderboardEventComponentView> {
    static constexpr const char* typeAndVersion = "multiplier-leaderboard-event-view-v1";

    struct DataModel : LeaderboardEventTextIds {
        DataModel() : LeaderboardEventTextIds(/*linesOfHowToPlay*/ 5) {}

        std::string eventDescriptionLabelRel, multiplierTipLabelRel;

        void Describe(engine::Fields& f);
    } data;
};

class MultiplierLeaderboardEventComponentProxy : public EventViewProxy<MultiplierLeaderboardEventComponentView> {
public:
    using EventViewProxy::EventViewProxy;

    std::string EventDescriptionLabel() const { return Text(m_data.eventDescriptionLabelRel); }
    std::string MultiplierTipLabel() const { return Text(m_data.multiplierTipLabelRel); }
};

// An event in which each won level brings points, the more the longer the row of wins. They lead from reward to reward, and to a rank in a
// league.
class MultiplierLeaderboardEvent : public LeagueEvent,
                                   public IEventConcludable,
                                   public IEventNotificationsHandler,
                                   public IProgressBarProgressProvider {
public:
    static constexpr const char* TypeAndVersion = "multiplier-leaderboard.event.kq.v3";
    static constexpr const char* EventName = "MultiplierLeaderboardEvent";
    static constexpr const char* k_progressCollectibleId = "collectible-item";
    // A goal with this formula is decided by the final ranks only.
    static constexpr const char* k_leaderboardPositionFormulaName = "formula-leaderboard-position-goal";

    MultiplierLeaderboardEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                               WorldSceneEventStateBuilder conclusion, leaderboards::LeaderboardsService& leaderboardsService)
        : LeagueEvent(EventName, k_progressCollectibleId, eventService, game, std::move(introduction), leaderboardsService),
          m_conclusionFlowStateBuilder(std::move(conclusion)) {}

    const MultiplierLeaderboardEventComponentProxy& ComponentProxyEvent() const;
    std::string EventNotificationID() const override { return EventName; }
    bool ConcernsPlayer() const override { return HasTakenPart(); }
    account::InventoryTypeEnum CurrencyType() const override { return account::InventoryTypeEnum::MultiplierLeaderboardToken; }
    events::MedallionCeremonyType MedallionCeremonyType() const override { return MedallionCeremonyType::MultiplierLeaderboardEvent; }

    const engine::List<int>& AllMultiplierTiers() const { return m_eventProgressModule->MultiplierTiers(); }
    int MaxTier() const { return m_eventProgressModule->MaxTier(); }
    int MultiplierTier() const { return m_eventProgressModule->MultiplierTier(); }
    int CurrentMultiplier() const { return m_eventProgressModule->CurrentMultiplier(); }
    int TierLastSeen() const { return SaveData().MultiplierTierLastSeenInPopup; }
    void SetTierLastSeen(int tier) { SaveData().MultiplierTierLastSeenInPopup = tier; }

    // Points are shown twice: flying into the medallion, and then on a popup's bar.
    int GetTotalProgress() const override { return LeagueEvent::GetTotalProgress(); }
    void TryConsumeProgressChangeMessage() override;
    int GetPendingProgressBarUpdates() const override { return SaveData().UnhandledProgressBarProgress; }
    void ClearPendingProgressBarUpdates() { SaveData().UnhandledProgressBarProgress = 0; }

    // The rewards along the way. The popups claim and grant them.
    const events::ProgressRewardsModule& ProgressRewardsModule() const { return *m_progressRewardsModule; }
    void NotifyRewardsClaimed() { OnRewardsClaimed(); }
    engine::Listeners<> OnRewardsClaimed;

    bool HasCompleted() const override { return IsDefaultEventEnded(); }
    bool CanShowEventEndPopup() const { return StateCategory() == EventStateCategory::Ending; }
    bool HasEventEndedWithoutAnyClaimableRewards() const;
    bool CanConcludeEvent() const override;
    void MarkEventAsConcluded() override { ConsumeEventEndedNotification(); }
    const WorldSceneEventStateBuilder& ConclusionFlowStateBuilder() const override { return m_conclusionFlowStateBuilder; }

    void ResetExtraSaveData() override { SaveData() = {}; }

protected:
    void OnDataUpdated() override;
    void RegisterModules() override;
    void RegisterStates() override;
    void RegisterRuleFunctions() override;
    void DeregisterRuleFunctions() override;
    void OnInitialise() override { SkipEndWithoutRewards(); }

private:
    MultiplierLeaderboardEventSaveData& SaveData() const { return GetSavedDataOfType<MultiplierLeaderboardEventSaveData>(); }
    std::string& GmIdFirstRegisteredWith() const override { return SaveData().GmIdFirstRegisteredWith; }
    void OnMatchStart() override;
    void OnMatchCancelled() override { SaveData().ShouldResetTier = false; }
    void OnMatchResult(const match_scene::MatchResultData& result) override;
    void SkipEndWithoutRewards();

    const WorldSceneEventStateBuilder m_conclusionFlowStateBuilder;
    engine::Maybe<MultiplierLeaderboardProgressModule> m_eventProgressModule;
    engine::Maybe<events::ProgressRewardsModule> m_progressRewardsModule;
};

}  // namespace events
