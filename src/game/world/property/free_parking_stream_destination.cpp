#include "game/world/property/free_parking_stream_destination.h"

#include "engine/data/type_registry.h"

namespace world {

static const engine::Registered<FreeParkingStreamDestination> s_freeParkingStreamDestination;

}  // namespace world
