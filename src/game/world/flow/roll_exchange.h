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

// A roll is an exchange: the player has given a die, and no save holds that until he has what comes for it. So who is cut off finds his die
// again. This watches a turn from the tile on which the token has stopped, and settles the exchange with the first reward that he sees
// there. What he gets elsewhere doesn't count:
// - on the way, when a card has sent him further;
// - before Go's wheel, which settles the exchange itself;
// - by a trade with whoever stands where a card has sent him.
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
