#pragma once

#include "game/framework/world_scene_services.h"
#include "kit/framework/features/flow_feature.h"
#include "services/inventory/items.h"

namespace account {
struct RewardContextProvider;
}

namespace board {
class ITileInfo;
}

namespace world {

// Knows what each kind of tile does. It shows that for the tile on which the token has stopped, saves if it was asked to, and goes.
class TileActionFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    // `context` tells how the token got there. What a property gives is the player's when this returns.
    static framework::FSFeatureJunction& Create(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> currentTileInfo,
                                                std::string context, bool saveLocal, bool saveRemote);
    // Shows what a token gets that only passes a tile; none for most.
    static engine::Maybe<framework::FlowState> TryCreatePassingFlow(WorldSceneServices& services, const board::ITileInfo& tile);

    TileActionFeatureJunction(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> currentTileInfo, std::string context,
                              bool saveLocal, bool saveRemote);

    void RebuildFeatures() override;

protected:
    void OnExit() override;

private:
    void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType);
    void ArriveOn(const board::ITileInfo& tile);
    void OnRewardHandled(const account::RewardContextProvider&, const engine::List<inventory::ItemPtr>&);
    void AddToFeatureQueue(framework::FlowState& flowState, int priority = 1);
    template <class StateType, class... Args>
    void Queue(Args&&... args);

    WorldSceneServices& m_services;
    const engine::Maybe<const board::ITileInfo> m_currentTileInfo;
    const std::string m_context;
    const bool m_saveLocal;
    const bool m_saveRemote;
    bool m_isWalkingOn = false;    // a card has sent him further
    bool m_isBeforeWheel = false;  // Go has more for him than the gift
};

}  // namespace world
