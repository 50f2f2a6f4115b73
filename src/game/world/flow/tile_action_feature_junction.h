#pragma once

#include <optional>

#include "game/world/flow/roll_exchange.h"
#include "kit/framework/features/flow_feature.h"

namespace board {
class ITileInfo;
}

namespace world {

// Knows what each kind of tile does. It shows that for the tile on which the token has stopped, one screen after the other, and goes.
class TileActionFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    // `context` tells how the token got there. What a property gives is the player's when this returns. The visit that ends a turn is
    // saved; the others, on which a card or Go's wheel has sent him, are part of that turn.
    static framework::FSFeatureJunction& Create(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> currentTileInfo,
                                                std::string context, bool saveLocal, bool saveRemote);
    // Makes the flow for a token that only passes the tile; none for most tiles.
    static engine::Maybe<framework::FlowState> TryCreatePassingFlow(WorldSceneServices& services, const board::ITileInfo& tile);

    TileActionFeatureJunction(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> currentTileInfo, std::string context,
                              bool saveLocal, bool saveRemote);

    // Lines up what the tile does.
    void RebuildFeatures() override;

protected:
    void OnExit() override;

private:
    void AddToFeatureQueue(framework::FlowState& flowState, int priority = 1);
    // Makes a state and adds it.
    template <class StateType, class... Args>
    void Queue(Args&&... args);

    WorldSceneServices& m_services;
    const engine::Maybe<const board::ITileInfo> m_currentTileInfo;
    const std::string m_context;
    const bool m_saveLocal;
    const bool m_saveRemote;
    std::optional<RollExchange> m_rollExchange;  // set during a visit that ends the turn
};

}  // namespace world
