#pragma once

#include <string>

#include "engine/base/listeners.h"

namespace account {

// The player's lives, as counters show them.
class IPlayerLives {
public:
    virtual ~IPlayerLives() = default;

    // Raised once a frame while there is an account.
    engine::Listeners<> OnUpdatedEvent;

    virtual int GetNumLives() const = 0;
    virtual bool IsInfiniteLivesActive() const = 0;
    virtual bool LivesFull() const = 0;
    // Whether the player has a use for more lives. Only then are any sold.
    bool CanUseMoreLives() const { return !LivesFull() && !IsInfiniteLivesActive(); }
    virtual bool FreeLivesAvailable() const = 0;
    // The text beside the counter: how long lives are still without end, or else when the next one comes, or that there are enough.
    virtual std::string GetTimeString() const = 0;
};

}  // namespace account
