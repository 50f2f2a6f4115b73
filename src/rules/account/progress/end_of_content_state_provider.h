#pragma once

#include "engine/base/listeners.h"

namespace account {

// What a player plays who has won all levels there are.
class IEndOfContentStateProvider {
public:
    virtual ~IEndOfContentStateProvider() = default;
    virtual bool IsInEndOfContent() const = 0;
    virtual bool IsPlayerParticipatingInEndOfContent() const = 0;
    virtual bool IsAtStartOfEndOfContent() const = 0;
};

// The stages that they play then.
class IEndOfContentStages : public IEndOfContentStateProvider {
public:
    // 1 while the player takes part in none.
    virtual int GetStageIndex() const = 0;

    engine::Listeners<> OnEndOfContentStageChange;
    engine::Listeners<> OnEndOfContentEventAvailabilityChanged;
};

}  // namespace account
