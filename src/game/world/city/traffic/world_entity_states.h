#pragma once

#include "game/world/city/traffic/world_entity_ai.h"

namespace world {

class WorldEntityMono;
class WorldEntityPhysics;
class WorldEntityTraveller;

// The states of an entity that travels for ever: it plans a hop, receives its path, moves along it, arrives, and plans again.
WorldEntityAI::States CreateFSMStateToAIStateMap(WorldEntityMono& mono, const WorldEntityPhysics& physics, WorldEntityTraveller& traveller);

}  // namespace world
