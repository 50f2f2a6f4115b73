#pragma once

#include <functional>

#include "game/events/medallion_contracts.h"

namespace framework {
class FlowState;
}

namespace world {
struct WorldSceneServices;
}

// Through these the board, the levels and the popups talk to an event of any kind.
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

// Shows itself once, when the player comes to the board. Of those that sell something he sees one in a sitting.
class IEventIntroducable {
public:
    virtual ~IEventIntroducable() = default;
    virtual bool CanIntroduceEvent() const = 0;
    virtual void MarkEventAsIntroduced() = 0;
    virtual const WorldSceneEventStateBuilder& IntroductionFlowStateBuilder() const = 0;
    virtual bool IsOffer() const { return false; }
};

// Hands over by itself what was won in it, at the latest when it has ended.
class IEventConcludable {
public:
    virtual ~IEventConcludable() = default;
    virtual bool CanConcludeEvent() const = 0;
    virtual void MarkEventAsConcluded() = 0;
    virtual const WorldSceneEventStateBuilder& ConclusionFlowStateBuilder() const = 0;
};

// One that the phone may remind the player of.
class IEventNotificationsHandler {
public:
    virtual ~IEventNotificationsHandler() = default;
    virtual std::string EventNotificationID() const = 0;
    // An event may be active for everybody, and open to some.
    virtual bool ConcernsPlayer() const { return true; }
};

class IProgressBarProgressProvider {
public:
    virtual ~IProgressBarProgressProvider() = default;
    virtual int GetTotalProgress() const = 0;
    // The part of it that no bar has shown yet.
    virtual int GetPendingProgressBarUpdates() const = 0;
};

// Takes what a won level has brought with its own multipliers.
class IEventWithModifiableCollectables {
public:
    virtual ~IEventWithModifiableCollectables() = default;
    virtual void CollectItemsWithModifications(const ItemAmounts& collectedItems) = 0;
};

// Keeps something outside its saved records.
class IExtraSaveDataReset {
public:
    virtual ~IExtraSaveDataReset() = default;
    virtual void ResetExtraSaveData() = 0;
};

// The proxy of an event's view component.
class IComponentProxy {
public:
    virtual ~IComponentProxy() = default;
    virtual std::string TitleLabel() const = 0;
};

// What events know of the player.
class IGameDataModelProvider {
public:
    virtual ~IGameDataModelProvider() = default;
    // The level that he is at; -1 without an account.
    virtual int CurrentMainProgression() const = 0;
    virtual bool IsAccountAvailable() const = 0;
};

}  // namespace events
