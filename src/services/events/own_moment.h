#pragma once

#include <functional>

#include "services/backend/game_manager_service.h"
#include "services/events/event.h"
#include "services/events/event_service.h"

namespace events {

// Every player's game sees an event end at once. What nobody waits for it tells and asks the backend in the half minute after that, each at
// a moment of its own.
inline bool HasOwnMomentCome(const Event& event) {
    constexpr std::size_t k_milliseconds = 30'000;
    const std::size_t own = std::hash<std::string>()(event.Service().Setup().gameManagerService.Id()) % k_milliseconds;
    const engine::TimeSpan sinceEnd = event.UtcNow() - event.EndTime();
    return sinceEnd < engine::TimeSpan() || sinceEnd >= engine::TimeSpan::Milliseconds(static_cast<double>(own));
}

}  // namespace events
