#pragma once

#include <memory>
#include <string>

#include "app/bootstrap/outside_world.h"

namespace engine {
class Engine;
}

namespace bootstrap {

// Whether this program contains the stand-ins, and with them cheats, bots and testers' pages. The players' program doesn't.
#ifdef WITHOUT_STAND_INS
constexpr bool k_hasStandIns = false;
#else
constexpr bool k_hasStandIns = true;
#endif

// Which stand-ins the run wants. With neither an address nor `isOffline`, the server runs inside the game.
struct StandInChoice {
    std::string serverAddress;  // of a server that runs as a program of its own on this machine
    bool isOffline = false;
    bool hasDebugMenu = false;
};

// Puts the stand-ins into the outside world, for as long as the answer is held. Throws for an address that isn't this machine's.
std::shared_ptr<void> StartStandIns(engine::Engine& engine, const StandInChoice& choice, OutsideWorld& outside);

}  // namespace bootstrap
