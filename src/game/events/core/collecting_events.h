#pragma once

#include "rules/events/end_of_content_event.h"

namespace events {

// An event with rewards along a track, where pieces of one type, collected in levels, lead from one reward to the next.
class IRewardTrackEvent : public virtual IEvent {
public:
    // The type of piece that counts.
    virtual std::string GetObjectiveType() const = 0;
    // Whether a piece counts when it is made, and not when it is destroyed.
    virtual bool CreditOnSpawn() const = 0;
};

// A race between players: who removes the most pieces with colour bombs.
class ICompetitiveBurstEvent : public virtual IEvent {
public:
    // The name under which the pieces are collected.
    virtual std::string GetObjectiveType() const = 0;
    // Whether the race was on when the level began: then what is collected in it still counts.
    virtual bool ShouldShowIndicatorInLevel() const = 0;
};

}  // namespace events
