#pragma once

// The milestones that marketing wants to hear of. Those of the start are in start_up_signals.h.
namespace analytics {

// The game has connected to the backend.
struct LoginSignal {};
// The player has linked the partner's account.
struct CompleteRegistrationSignal {};
// The player has been given a prize.
struct RedemptionSignal {};

}  // namespace analytics
