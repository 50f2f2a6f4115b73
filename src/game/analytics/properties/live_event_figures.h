#pragma once

#include "services/analytics/property_value.h"

namespace account {
class GameAccount;
}

namespace events {
class GameBrisaEventService;
}

namespace sweepstakes {
class SweepStakeService;
}

// What analytics read from each kind of live event. A new kind is entered in the source file.
namespace analytics {

struct LevelAccountSignal;

// What the level has brought in each.
void AddLiveEventEarnings(Properties& parameters, const LevelAccountSignal& level);

// Both are 0 where players don't compete.
struct TournamentStanding {
    int position = 0;
    int trophies = 0;
};

// By the analytics context of the event's rewards; none for one that is no event's.
std::optional<TournamentStanding> FinalStanding(const std::string& eventName, const events::GameBrisaEventService& eventService);

// How far the player is in each active one, and zeros for the kinds of which there is none.
void WriteLiveEventProperties(Properties& properties, const events::GameBrisaEventService& eventService,
                              engine::Maybe<const sweepstakes::SweepStakeService> sweepstakes, account::GameAccount& account);

}  // namespace analytics
