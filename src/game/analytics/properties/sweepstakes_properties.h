#pragma once

#include "services/analytics/property_value.h"

namespace account {
class GameAccount;
}

namespace sweepstakes {
class SweepStakeGMCEvent;
class SweepStakeService;
}  // namespace sweepstakes

namespace analytics {

// Writes where the player stands in the active sweepstakes. Without an event, most properties go on telling of the last one.
void WriteSweepstakesProperties(Properties& properties, const sweepstakes::SweepStakeGMCEvent* event,
                                engine::Maybe<const sweepstakes::SweepStakeService> service, account::GameAccount& account);

}  // namespace analytics
