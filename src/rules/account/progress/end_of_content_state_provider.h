#pragma once

#include "engine/base/listeners.h"

namespace account {

// Knows what a player plays who has won all levels there are.
class IEndOfContentStateProvider {
public:
    virtual ~IEndOfContentStateProvider() = default;
    virtual bool IsInEndOfContent() const = 0;
    virtual bool IsPlayerParticipatingInEndOfContent() const = 0;
    virtual bool IsAtStartOfEndOfContent() const = 0;
};

// Knows the stages that a player goes through who has won all levels.
class IEndOfContentStages : public IEndOfContentStateProvider {
public:
    // The stage that comes next; 1 while the player takes part in no event.
    virtual int GetStageIndex() const = 0;
    // Whether the player has won all levels, and there are no stages either: those of one event are over, the next hasn't begun.
    virtual bool IsInEndOfContentButNoActiveEndOfContentEvent() const = 0;

    engine::Listeners<> OnEndOfContentStageChange;
    engine::Listeners<> OnEndOfContentEventAvailabilityChanged;
};

}  // namespace account
