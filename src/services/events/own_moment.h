#pragma once

#include <functional>

#include "services/backend/game_manager_service.h"
#include "services/events/event.h"
#include "services/events/event_service.h"

namespace events {

// Whether this player's moment has come, within the half minute after the event's end. All players' games see the end at once; by
// this, requests that nobody waits for are spread over time for the backend.
inline bool HasOwnMomentCome(const Event& event) {
    constexpr std::size_t k_milliseconds = 30'000;
    const std::size_t own = std::hash<std::string>()(event.Service().Setup().gameManagerService.Id()) % k_milliseconds;
    const engine::TimeSpan sinceEnd = event.UtcNow() - event.EndTime();
    return sinceEnd < engine::TimeSpan() || sinceEnd >= engine::TimeSpan::Milliseconds(static_cast<double>(own));
}

}  // namespace events
