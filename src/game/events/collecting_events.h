#pragma once

#include "rules/events/end_of_content_event.h"

namespace events {

// Rewards stand along a track, and pieces of one type, collected in levels, lead from one to the next.
class IRewardTrackEvent : public virtual IEvent {
public:
    // The type of piece.
    virtual std::string GetObjectiveType() const = 0;
    // A piece counts when it is made, and not when it is destroyed.
    virtual bool CreditOnSpawn() const = 0;
};

// A race between players: who removes the most pieces with colour bombs.
class ICompetitiveBurstEvent : public virtual IEvent {
public:
    // Under which name the pieces are collected.
    virtual std::string GetObjectiveType() const = 0;
    // The race was on when the level began, so what is collected in it still counts.
    virtual bool ShouldShowIndicatorInLevel() const = 0;
};

}  // namespace events
