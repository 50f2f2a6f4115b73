#pragma once

#include "game/events/core/collecting_events.h"
#include "game/events/core/level_event.h"
#include "game/events/core/reward_track_progress.h"
#include "game/events/reward_track/reward_track_ceremony_handler.h"

namespace match_scene {
struct MatchResultData;
}

namespace events {

enum class RewardTrackUiType { HatCollector, PropellerPursuit };

struct RewardTrackUITypeUtils {
    static std::string NameForUIType(const std::string& templateName, RewardTrackUiType type);
};

// What is saved of a reward track beside its progress, which lies in the framework's records.
struct RewardTrackEventSaveData : SavedDataModel {
    std::string Name() const override { return "RewardTrackEventSaveData"; }
};

struct RewardTrackEventComponentView : ComponentWithData<RewardTrackEventComponentView> {
    static constexpr const char* typeAndVersion = "reward-track-event-view-v1";
    // The ids of the event's texts.
    struct DataModel {
        std::string ObjectiveTypeRel, eventInfoLabelRel, rewardLoseLabelRel, loseLabelRel, titleLabelRel;

        void Describe(engine::Fields& f);
    } data;
};

class RewardTrackEventComponentProxy : public ComponentProxy, public IComponentProxy {
public:
    explicit RewardTrackEventComponentProxy(Event& parentEvent);

    std::string TitleLabel() const override { return ParentEvent().GetLocalisedText(m_textIds.titleLabelRel); }
    // The event's info text, with "{0}" for the size of the next goal.
    std::string EventInfoLabel() const { return ParentEvent().GetLocalisedText(m_textIds.eventInfoLabelRel); }
    // What a player reads who is about to give a level up: when that costs him a reward, and when only progress.
    std::string RewardLoseLabel() const { return ParentEvent().GetLocalisedText(m_textIds.rewardLoseLabelRel); }
    std::string LoseLabel() const { return ParentEvent().GetLocalisedText(m_textIds.loseLabelRel); }

private:
    RewardTrackEventComponentView::DataModel m_textIds;
};

class IRewardTrackEventStateListener {
public:
    virtual ~IRewardTrackEventStateListener() = default;
    virtual void OnStateChanged(const std::string& stateId) = 0;
    virtual void OnStateUpdated(const std::string& stateId) = 0;
};

// Pieces of one type, collected in levels that are won, lead from reward to reward; the last is the grand prize.
class RewardTrackEvent : public LevelEvent,
                         public IRewardTrackEvent,
                         public IRewardTrackProgress,
                         public IMedallionAvailabilityNotifier,
                         public IEventWithModifiableCollectables,
                         public IEventNotificationsHandler,
                         public IEventWithMedallionCeremony {
public:
    static constexpr const char* TypeAndVersion = "reward-track.event.kq.v2";
    static constexpr const char* k_eventName = "RewardTrackEvent";

    RewardTrackEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                     account::RewardHandler& rewardHandler);

    // The event's texts. Content without a view has empty ones.
    const RewardTrackEventComponentProxy& ComponentProxyEvent() const;
    account::InventoryTypeEnum CurrencyType() const override { return account::InventoryTypeEnum::RewardTrackEventCurrency; }
    std::string GetObjectiveType() const override;
    bool CreditOnSpawn() const override { return GetObjectiveType() == "EntitySpecialTargetBomb"; }
    RewardTrackUiType UiType() const { return CreditOnSpawn() ? RewardTrackUiType::PropellerPursuit : RewardTrackUiType::HatCollector; }
    std::string MedallionVariant() const { return RewardTrackUITypeUtils::NameForUIType("", UiType()); }
    std::string EventNotificationID() const override { return k_eventName; }

    int GetCurrentLevelProgress(const ItemAmounts& destroyedEntityStats) const;
    void CollectItemsWithModifications(const ItemAmounts& collectedItems) override;

    int GetTotalProgress() const override { return GetTotalCollected(); }
    bool HasProgressInEvent() const { return GetTotalProgress() > 0; }
    // The total at which the goal is reached.
    std::optional<int> ThresholdOf(int goalIndex) const;
    std::optional<int> TryFindGoalIndex(int totalProgress) const override;
    // How far the player is with the next goal, and what it takes; counted from the last goal that is complete.
    int CurrentGoalProgress() const;
    int NextGoalRequirement() const;
    bool HasUnseenGoalComplete() const { return Inbox().HasPendingNotificationsOfType(Notification::BuiltInTypes::GoalComplete); }
    bool HasCompleted() const override { return AreAllGoalsComplete(); }
    bool IsEventEnded() const { return HasCompleted() || IsDefaultEventEnded(); }

    // Claiming a reward only marks it: the caller has to give it.
    int GrandPrizeGoalIndex() const override { return Goals().Count() - 1; }
    RewardPtr GetRewardForGoalIndex(int goalIndex) const;
    RewardPtr GetGrandPrize() const { return GetRewardForGoalIndex(GrandPrizeGoalIndex()); }
    engine::List<inventory::ItemPtr> GetRewardItemsForGoalIndex(int goalIndex) const override;
    // The goal whose reward comes next; -1 when all are claimed.
    int GoalIndexForNextClaimableReward() const;
    bool IsEnoughProgressReachedToClaimGrandPrize() const override;
    bool HasClaimedAtLeastOneReward() const { return std::ranges::any_of(Rewards(), &Reward::IsClaimed); }
    bool HasUnclaimedRewards() const override { return std::ranges::any_of(Rewards(), &Reward::IsClaimable); }
    bool HasRewardLeftForGoalIndex(int goalIndex) const override;
    bool IsRewardDueForGoalIndex(int goalIndex) override;
    void ClaimRewardForGoalIndex(int goalIndex) override;
    engine::List<RewardPtr> TryClaimStandardRewards();
    RewardPtr TryClaimGrandPrizeReward();

    // Progress that the player hasn't seen arrive.
    int GetTotalPendingProgress() const override { return GetTotalUnseen(); }
    int GetTotalRawUnmodifiedPendingProgress() const { return GetTotalPendingProgress() / RewardFactor(); }
    bool HasPendingProgress() const override;
    void TryConsumeProgressChangeMessage() { MarkCollectedAsSeen(); }
    void HandPendingProgressToCeremony(bool isPouchToFollow) override;

    // Set by the medallion, while its bar has progress to show and while it fills: the event doesn't end meanwhile.
    bool IsProgressBarToFill = false, ProgressBarAnimating = false;
    bool CanShowMedallion() const override { return IsOn(); }
    RewardTrackMedallionCeremonyHandler& EventMedallionCeremonyHandler() const { return *m_ceremonyHandler; }
    engine::Maybe<IEventMedallionCeremonyHandler> TryGetMedallionCeremonyHandler() const override { return m_ceremonyHandler.get(); }

    void ConsumeEventDiscardNotifications() override;
    engine::Listeners<bool> OnEventTerminated;  // whether all goals were reached
    void RegisterStateListener(IRewardTrackEventStateListener& listener) { m_stateListener = listener; }
    void Release() override;

protected:
    void OnDataUpdated() override;
    void OnInitialise() override { OnDataUpdated(); }
    void RegisterStates() override;
    void RegisterRuleFunctions() override;
    void DeregisterRuleFunctions() override;

private:
    int LastCompletedThreshold() const;
    void OnMatchStart() { m_inLevel = StateCategory() == EventStateCategory::Active; }
    void OnMatchCancelled() { m_inLevel = false; }
    void OnMatchResult(const match_scene::MatchResultData& result);

    FSMCallbacks Telling(const char* stateId, std::function<void()> onEnter = {});
    bool CanTerminateFromLoadingOrAnnouncementStates() const;
    bool CanEnterEndedState() const;
    void AddEventDiscardedNotification();
    void OnTerminated();

    const std::unique_ptr<RewardTrackMedallionCeremonyHandler> m_ceremonyHandler;
    const RewardTrackEventComponentProxy m_proxyWithoutView{*this};
    engine::List<RewardPtr> m_rewardsOfGoals;  // by the goals' indices; none for a goal that no reward names
    engine::Maybe<IRewardTrackEventStateListener> m_stateListener;
    bool m_inLevel = false;  // true until what the level has brought is credited
    bool m_wasOverAtStart = false;
};

}  // namespace events
