#pragma once

#include "game/events/leaderboards/leaderboard_popups.h"
#include "game/events/multiplier/multiplier_leaderboard_event.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace events {

// Base of the event's popups: each tells analytics when it becomes active.
class FSMultiplierLeaderboardPopupBase
    : public framework::Closable<
          FSLeaderboardEventPopup<MultiplierLeaderboardEvent, analytics::GameEventType::MultiplierLeaderboardEvent>> {
protected:
    FSMultiplierLeaderboardPopupBase(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event,
                                     analytics::EventInteractionContext context)
        : Closable(services, event), m_context(context) {}

    void StateEntry_Active() override;
    // A player who has seen the end is asked whether he wants to be told of the next.
    void LeaveAfterEnd();

private:
    const analytics::EventInteractionContext m_context;
};

class FSMultiplierLeaderboardStartPopup
    : public framework::Screen<FSMultiplierLeaderboardPopupBase, framework::LoadedWhenNeeded<class FMMultiplierLeaderboardStartPopup>> {
public:
    using Variant = StartPopupVariant;

    FSMultiplierLeaderboardStartPopup(world::WorldSceneServices& services, Variant variant, MultiplierLeaderboardEvent& event);

protected:
    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const Variant m_variant;
};

class FSMultiplierLeaderboardHowToPlayPopup
    : public framework::Screen<FSMultiplierLeaderboardPopupBase, framework::LoadedWhenNeeded<class FMMultiplierLeaderboardHowToPlayPopup>> {
public:
    FSMultiplierLeaderboardHowToPlayPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event);
};

// Lists the rewards along the way.
class FSMultiplierLeaderboardProgressTierPopup
    : public framework::Screen<FSMultiplierLeaderboardPopupBase,
                               framework::LoadedWhenNeeded<class FMMultiplierLeaderboardProgressTierPopup>> {
public:
    FSMultiplierLeaderboardProgressTierPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event);
};

// Base of the two popups with the leaderboard and the bar. Opening one fills the bar, also with points that the player hasn't seen arrive
// at the medallion, and grants the rewards that they have reached; pouches among them are opened when the bar has filled, or when the
// player wants to go on before.
class FSMultiplierLeaderboardPopup : public FSMultiplierLeaderboardPopupBase {
protected:
    using FSMultiplierLeaderboardPopupBase::FSMultiplierLeaderboardPopupBase;

    void StateEntry_Attaching() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    // Opens the pouches that wait; false when there are none.
    bool TryPlayRewardCeremonies();

private:
    void ClaimAndAwardAllClaimableRewards();
    void Award(const inventory::ItemPtr& item);

    presentation::GenericFeatureJunction::Schedule m_pendingRewardCeremonies;
};

class FSMultiplierLeaderboardMainPopup
    : public framework::Screen<FSMultiplierLeaderboardPopup, framework::LoadedWhenNeeded<class FMMultiplierLeaderboardMainPopup>> {
public:
    FSMultiplierLeaderboardMainPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FSMultiplierLeaderboardEndPopup : public framework::Screen<WithRankResult<FSMultiplierLeaderboardPopup>,
                                                                 framework::LoadedWhenNeeded<class FMMultiplierLeaderboardEndPopup>> {
public:
    FSMultiplierLeaderboardEndPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void ClaimRankReward(Reward& reward);
};

}  // namespace events
