#pragma once

#include "game/events/board_collection/board_collection_event.h"
#include "game/events/ui/titled_event_popup.h"

namespace analytics {
enum class EventInteractionContext;
}

namespace events {

// What the popups of a board collection have in common: "Close", and that analytics hear how one was left.
class FSBoardCollectionEventPopup : public FSTitledEventPopup<BoardCollectionEvent> {
protected:
    FSBoardCollectionEventPopup(world::WorldSceneServices& services, BoardCollectionEvent& event,
                                analytics::EventInteractionContext context)
        : FSTitledEventPopup(services, event), m_context(context) {}

    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

    std::string m_analyticsOutcome;

private:
    const analytics::EventInteractionContext m_context;
};

// Tells what to collect, shows the grand prize and offers a roll.
class FSBoardCollectionEventStartPopup
    : public framework::Screen<FSBoardCollectionEventPopup, framework::LoadedWhenNeeded<class FMBoardCollectionEventStartPopup>> {
public:
    FSBoardCollectionEventStartPopup(world::WorldSceneServices& services, BoardCollectionEvent& event, bool canReturnToRewardPopup);

protected:
    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Roll();

    const bool m_canReturnToRewardPopup;
};

// Says goodbye when nothing is left to claim.
class FSBoardCollectionEventEndPopup
    : public framework::Screen<FSBoardCollectionEventPopup, framework::LoadedWhenNeeded<class FMBoardCollectionEventEndPopup>> {
public:
    FSBoardCollectionEventEndPopup(world::WorldSceneServices& services, BoardCollectionEvent& event);

protected:
    void StateEntry_Attaching() override;
};

}  // namespace events
