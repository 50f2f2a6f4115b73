#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "services/events/ievent.h"

namespace events {

enum class MedallionCeremonyType {
    CardFeature,
    MultiplierLeaderboardEvent,
    CompetitiveBurstEvent,
    BoardCollectionEvent,
    EndOfContentEvent,
    PictureRevealEvent,
    RewardTrackEvent,
    MinigameDigEvent
};

// An event or a feature whose medallion is not always there.
class IMedallionAvailabilityNotifier {
public:
    virtual ~IMedallionAvailabilityNotifier() = default;

    virtual bool CanShowMedallion() const = 0;
    // Listeners hear the medallion's id.
    engine::Listeners<const std::string&> OnMedallionBecameAvailableEvent;
};

// An event that keeps new progress to itself until the player has seen it arrive.
class IEventCurrencyProgressChangeMessageHandler {
public:
    virtual ~IEventCurrencyProgressChangeMessageHandler() = default;
    virtual void TryConsumeProgressChangeMessage() = 0;
};

// An event's part in the ceremony that flies a level's progress into its medallion.
class IEventMedallionCeremonyHandler : public IEventCurrencyProgressChangeMessageHandler {
public:
    virtual bool HasPendingProgress() const = 0;
    // The progress to show, before the win streak doubles it.
    virtual int GetTotalRawUnmodifiedPendingProgress() const = 0;
    virtual events::MedallionCeremonyType MedallionCeremonyType() const = 0;
    // The name of what is collected.
    virtual std::string GetObjectiveType() const = 0;
    virtual std::string RewardContext() const = 0;
    // The medallions with the lowest number are the first to be filled.
    virtual int MedallionCeremonySortOrder() const { return 0; }

    virtual void OnMedallionCeremonyBegins() {}
    virtual void ResetCeremony() {}
    virtual void OnCeremonyItemReachedDestination() {}
};

// An event that leaves its part in the ceremony to another object.
class IEventWithMedallionCeremony {
public:
    virtual ~IEventWithMedallionCeremony() = default;
    virtual engine::Maybe<IEventMedallionCeremonyHandler> TryGetMedallionCeremonyHandler() const = 0;
};

}  // namespace events
