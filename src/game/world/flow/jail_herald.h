#pragma once

#include "game/world/flow/avatar_move.h"

namespace world {

// The token starts, and is taken to jail.
class FSGoToJailTileHerald : public FSAvatarTravel {
public:
    explicit FSGoToJailTileHerald(WorldSceneServices& services) : FSAvatarTravel(services, 2) {}

protected:
    engine::Task<> Travel() override;
    void OnArrived() override;
};

}  // namespace world
