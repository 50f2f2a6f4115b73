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

// With the active sweepstakes, or none. Then most of them go on telling of the last one.
void WriteSweepstakesProperties(Properties& properties, const sweepstakes::SweepStakeGMCEvent* event,
                                engine::Maybe<const sweepstakes::SweepStakeService> service, account::GameAccount& account);

}  // namespace analytics
