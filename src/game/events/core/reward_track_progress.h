#pragma once

#include <optional>

#include "engine/base/list.h"
#include "services/inventory/items.h"

namespace events {

// What the ceremonies after a won level need of a reward track. Its goals are reached in order; the last one holds the grand
// prize.
class IRewardTrackProgress {
public:
    virtual ~IRewardTrackProgress() = default;

    // Whether there is a medallion: only once the event is active, though its goals may be reached before.
    virtual bool CanShowMedallion() const = 0;
    virtual int GetTotalProgress() const = 0;
    // The part of the progress that the player has not seen yet.
    virtual int GetTotalPendingProgress() const = 0;
    virtual bool HasPendingProgress() const = 0;
    // Leaves the progress that the player hasn't seen to the medallion's ceremony, unless the ceremony has shown it already. The
    // ceremony also lets the counters show the goods that were held back, unless a pouch is opened afterwards.
    virtual void HandPendingProgressToCeremony(bool isPouchToFollow) = 0;

    // The first goal that so much progress does not reach; none when it reaches all.
    virtual std::optional<int> TryFindGoalIndex(int totalProgress) const = 0;
    virtual int GrandPrizeGoalIndex() const = 0;
    virtual bool IsEnoughProgressReachedToClaimGrandPrize() const = 0;
    virtual engine::List<inventory::ItemPtr> GetRewardItemsForGoalIndex(int goalIndex) const = 0;
    // Whether something waits to be given, perhaps because the studio has made a goal easier that the player was close to.
    virtual bool HasUnclaimedRewards() const = 0;
    // Whether the goal has a reward that the player hasn't had.
    virtual bool HasRewardLeftForGoalIndex(int goalIndex) const = 0;
    // Whether the goal's reward is to be given now. It is claimed afterwards, and those of later goals wait for that.
    virtual bool IsRewardDueForGoalIndex(int goalIndex) = 0;
    virtual void ClaimRewardForGoalIndex(int goalIndex) = 0;

    // Notes that the player has seen the last of a finished track, which then ends.
    virtual void ConsumeEventDiscardNotifications() = 0;
};

}  // namespace events
