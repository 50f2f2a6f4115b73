#pragma once

#include <string>

namespace analytics {

// The player has been asked whether they like the game.
struct RateUsSignal {
    int TimesSeen = 0;
    std::string Context;
    std::string PressedContext;  // "Like", "Dislike" or "Close"
};

}  // namespace analytics
