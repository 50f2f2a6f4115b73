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

// Adds what the level has brought in each live event.
void AddLiveEventEarnings(Properties& parameters, const LevelAccountSignal& level);

// A player's place in a contest. Both are 0 where players don't compete.
struct TournamentStanding {
    int position = 0;
    int trophies = 0;
};

// How the player has ended in an event, by the analytics context of its rewards; none when the name is no event's.
std::optional<TournamentStanding> FinalStanding(const std::string& eventName, const events::GameBrisaEventService& eventService);

// Writes how far the player is in each active event, and zeros for the kinds of which there is none.
void WriteLiveEventProperties(Properties& properties, const events::GameBrisaEventService& eventService,
                              engine::Maybe<const sweepstakes::SweepStakeService> sweepstakes, account::GameAccount& account);

}  // namespace analytics
