#pragma once

#include "engine/base/living.h"
#include "services/inventory/items.h"

namespace account {
struct RewardContextProvider;
}

namespace board {
class ITileInfo;
}

namespace world {

struct WorldSceneServices;

// A roll is an exchange: the player gives a die, and no save holds that until he has got something for it. So a player whose game
// is cut off has his die again. This class watches a turn from the tile on which the token has stopped, and settles the exchange
// with the first reward that the player gets there. Other rewards of the turn don't count:
// - on the way, when a card has sent the token further;
// - before Go's wheel, which settles the exchange itself;
// - by a trade with an opponent who stands where a card has sent the token.
class RollExchange : public engine::Living {
public:
    RollExchange(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> tile);

private:
    void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType);
    void ArriveOn(const board::ITileInfo& tile);
    void OnRewardHandled(const account::RewardContextProvider& context, const engine::List<inventory::ItemPtr>&);

    WorldSceneServices& m_services;
    bool m_isOnTheWay = false;
    bool m_isBeforeWheel = false;
};

}  // namespace world
