#pragma once

#include <functional>

#include "engine/base/life.h"
#include "game/framework/world_scene_services.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace events {
class Event;
}

namespace world {

// What may be due when the board's scene has loaded. What stands further down comes first.
enum class WorldStartupFeaturePriorityEnum {
    Root,
    ShardsIntroduction,
    SweepStakeEventFeatureReminder,
    NotificationPermissionRequest,
    RateApp,
    SalesAlert,
    EventIntroduction,
    EndOfContentIntroduction,
    SweepStakeIntroduction,
    SweepStakeComingSoon,
    InGameBoostIntroductionRewards,
    UnclaimedRewardTrackGrandPrize,
    PostMatchReward,
    EventConclusion,
    SweepStakeEventEnded,
    MischiefSocialFeatureMoveOpponents,
    BoardTokenSelection,
    PropertyIntroduction,
    BoardIntroduction,
    CityIntroSequence,
    MetaHowToPlay,
    Notice,
    FailedSignIn,
    ConcurrentPlayConflict
};

// Knows which screens are due before the board takes touches, and shows them one after another. It looks for them once, when it is made;
// what the studio, the time or an earlier screen may make needless is asked again when its turn comes. Of two of one priority the one
// added later comes first.
class WorldStartupFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    // Makes the junction. After its last screen comes `exitFeature`, or without one the idle board.
    static framework::FSFeatureJunction& Create(WorldSceneServices& services,
                                                std::shared_ptr<framework::FlowStateFeatureBase> exitFeature = nullptr);

    WorldStartupFeatureJunction(WorldSceneServices& services, std::shared_ptr<framework::FlowStateFeatureBase> exitFeature);

    // The screen on which the event introduces itself, and the one on which it hands over what was won; none while that isn't due. The idle
    // board asks too, since events begin and end, and final ranks come, at any time.
    static engine::Maybe<framework::FlowState> TryCreateIntroduction(WorldSceneServices& services, events::Event& event);
    static engine::Maybe<framework::FlowState> TryCreateConclusion(WorldSceneServices& services, events::Event& event);
    // The introduction of the next boost that is new to the player, with his gift of it; none while that isn't due.
    static engine::Maybe<framework::FlowState> TryCreateBoostIntroduction(WorldSceneServices& services);
    // Whether the event sells something. The screens of such an event come by themselves only when the board is loaded.
    static bool IsOffer(const events::Event& event);

    // A feature that fails to say whether it is due is logged and left out.
    void RebuildFeatures() override;

protected:
    void OnExit() override;

private:
    using Priority = WorldStartupFeaturePriorityEnum;
    using TryCreate = presentation::ScreenIfStillDue::TryCreate;
    using TryCreateOfEvent = std::function<engine::Maybe<framework::FlowState>(WorldSceneServices& services, events::Event& event)>;

    void AddConflict();
    void OnConflictStateChanged(account::GameAccountConflictMonitoringService& monitor);
    void AddFailedSignIn();
    void AddNotices();
    void AddIntroductions();
    void AddBoostIntroductions();
    void AddPostMatchRewards();
    void AddOpponentsTurn();
    void UpdateEvents();
    void AddEventIntroductions();
    void AddEventConclusions();
    void AddEndOfContentIntroduction();
    void AddNotificationQuestion();
    void AddOffer();
    void AddPrizesOfLevel();
    void AddRating();
    void AddSweepStakes();
    void AddSweepStakesReminder();

    engine::Maybe<framework::FlowState> TryCreateEndOfContentIntroduction();
    engine::Maybe<framework::FlowState> TryCreateOffer();

    void AddIfDue(Priority priority, const TryCreate& tryCreate);
    void AddIfDue(Priority priority, const std::string& eventId, TryCreateOfEvent tryCreate);
    // Lines up a screen that gives way to prizes that the player has won. If the idle board shows such screens too, it comes there;
    // otherwise it comes with his next visit to the board.
    void AddAfterPrizes(Priority priority, const TryCreate& tryCreate);
    TryCreate AfterPrizes(TryCreate tryCreate);
    // Lines up a screen that may become due only while others are shown.
    void AddOnceKnown(Priority priority, TryCreate tryCreate);
    TryCreate ForEvent(const std::string& eventId, TryCreateOfEvent tryCreate);
    void Add(Priority priority, engine::Maybe<framework::FlowState> state);
    void Add(std::shared_ptr<framework::FlowStateFeatureBase> feature);

    template <class StateType, class... Args>
    void Add(Priority priority, Args&&... args) {
        Add(priority, m_services.life->New<StateType>(m_services, std::forward<Args>(args)...));
    }

    WorldSceneServices& m_services;
    engine::Maybe<class FSWaitForWorldSceneInput> m_board;  // the idle board, which follows when no other exit was given
    bool m_hasScreensAfterRewards = false;
    bool m_hasShownNews = false;  // whether a screen was shown that became due after the others had been lined up
};

}  // namespace world
