#pragma once

#include <functional>

#include "game/events/core/medallion_contracts.h"

namespace framework {
class FlowState;
}

namespace world {
struct WorldSceneServices;
}

// The interfaces through which the board, the levels and the popups talk to an event of any kind.
namespace events {

class Event;

// Makes an event's screen on the board. The registrar hands it to the event, which so needn't know its screens.
class WorldSceneEventStateBuilder {
public:
    using CreateDelegate = std::function<engine::Maybe<framework::FlowState>(world::WorldSceneServices&, Event&)>;

    explicit WorldSceneEventStateBuilder(CreateDelegate createFlowState) : m_createFlowState(std::move(createFlowState)) {}

    engine::Maybe<framework::FlowState> TryCreateState(world::WorldSceneServices& services, Event& event) const {
        return m_createFlowState(services, event);
    }

private:
    CreateDelegate m_createFlowState;
};

// An event that shows itself once, when the player comes to the board. One that sells something does so again after its pause.
class IEventIntroducable {
public:
    virtual ~IEventIntroducable() = default;
    virtual bool CanIntroduceEvent() const = 0;
    virtual void MarkEventAsIntroduced() = 0;
    virtual const WorldSceneEventStateBuilder& IntroductionFlowStateBuilder() const = 0;
    virtual bool IsOffer() const { return false; }
    // Whether the player needs levels for the event. If he has won all of them, he isn't called to it before there are new ones, or
    // a league with stages.
    virtual bool IsPlayedInLevels() const { return false; }
};

// An event that hands over by itself what was won in it, at the latest when it has ended.
class IEventConcludable {
public:
    virtual ~IEventConcludable() = default;
    virtual bool CanConcludeEvent() const = 0;
    virtual void MarkEventAsConcluded() = 0;
    virtual const WorldSceneEventStateBuilder& ConclusionFlowStateBuilder() const = 0;
};

// An event of which the phone may remind the player.
class IEventNotificationsHandler {
public:
    virtual ~IEventNotificationsHandler() = default;
    virtual std::string EventNotificationID() const = 0;
    // Whether the event's end means something to this player. It doesn't if the event isn't open to him, or if its end only tells
    // those who took part how they did.
    virtual bool ConcernsPlayer() const { return true; }
};

class IProgressBarProgressProvider {
public:
    virtual ~IProgressBarProgressProvider() = default;
    virtual int GetTotalProgress() const = 0;
    // The part of the progress that no bar has shown yet.
    virtual int GetPendingProgressBarUpdates() const = 0;
};

// An event that multiplies what a won level has brought by factors of its own.
class IEventWithModifiableCollectables {
public:
    virtual ~IEventWithModifiableCollectables() = default;
    virtual void CollectItemsWithModifications(const ItemAmounts& collectedItems) = 0;
};

// An event that saves something beside the framework's own records, and forgets it when a tester resets the event.
class IExtraSaveDataReset {
public:
    virtual ~IExtraSaveDataReset() = default;
    virtual void ResetExtraSaveData() = 0;
};

// Gives the title of an event, as its content has it.
class IComponentProxy {
public:
    virtual ~IComponentProxy() = default;
    virtual std::string TitleLabel() const = 0;
};

// What events know of the player.
class IGameDataModelProvider {
public:
    virtual ~IGameDataModelProvider() = default;
    // The level that the player is at; -1 without an account.
    virtual int CurrentMainProgression() const = 0;
    virtual bool IsAccountAvailable() const = 0;
};

}  // namespace events
