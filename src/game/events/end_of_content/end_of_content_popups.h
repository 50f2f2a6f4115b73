#pragma once

#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/leaderboards/leaderboard_popups.h"

namespace events {

// Base of the league's popups. Joining the league and leaving it change the board's looks, so those load the scene anew.
class FSEndOfContentEventPopup
    : public framework::Closable<FSLeaderboardEventPopup<EndOfContentEvent, analytics::GameEventType::EndOfContentEvent>> {
protected:
    FSEndOfContentEventPopup(world::WorldSceneServices& services, EndOfContentEvent& event, analytics::EventInteractionContext context)
        : Closable(services, event), m_context(context) {}

    void StateEntry_Attaching() override;
    void StateEntry_Detaching() override;
    // Asks in each frame for the board's scene to be loaded: another load may have been in the way, and have failed.
    void StateUpdate_Busy() override { LoadWorldScene(); }
    void UpdateEventsNow() const;
    void ReloadWorld();

private:
    void ReportOnce();

    const analytics::EventInteractionContext m_context;
    bool m_isReported = false;
};

class FSEndOfContentStartPopup
    : public framework::Screen<FSEndOfContentEventPopup, framework::LoadedWhenNeeded<class FMEndOfContentStartPopup>> {
public:
    using Variant = StartPopupVariant;

    FSEndOfContentStartPopup(world::WorldSceneServices& services, Variant variant, EndOfContentEvent& event);

protected:
    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const Variant m_variant;
};

class FSEndOfContentMainPopup
    : public framework::Screen<FSEndOfContentEventPopup, framework::LoadedWhenNeeded<class FMEndOfContentMainPopup>> {
public:
    FSEndOfContentMainPopup(world::WorldSceneServices& services, EndOfContentEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

class FSEndOfContentHowToPlayPopup
    : public framework::Screen<FSEndOfContentEventPopup, framework::LoadedWhenNeeded<class FMEndOfContentHowToPlayPopup>> {
public:
    FSEndOfContentHowToPlayPopup(world::WorldSceneServices& services, EndOfContentEvent& event);
};

// Shows the final rank and its reward. It stays below the ceremony, and leaves with the scene when the event has terminated.
class FSEndOfContentEndPopup
    : public framework::Screen<WithRankResult<FSEndOfContentEventPopup>, framework::LoadedWhenNeeded<class FMEndOfContentEndPopup>,
                               class FVEndOfContentEndPopup> {
public:
    FSEndOfContentEndPopup(world::WorldSceneServices& services, EndOfContentEvent& event);

protected:
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Continue();
    void ClaimReward(Reward& reward);
    void ConcludeEvent();
};

// What the level button leads to in place of a level: the league's invitation or its result. None when
// neither is due.
engine::Maybe<framework::FlowState> TryCreateDueEndOfContentPopup(world::WorldSceneServices& services);

}  // namespace events
