#pragma once

#include <string>

#include "game/framework/world_feature_junction.h"

namespace board {
class IPropertyTileInfo;
}

namespace world {

// A visit to a property. It grants the deed or the duplicate at once, and lines up the ceremonies that tell of it.
class PropertyTileFeatureJunctionDeedCardCollection : public framework::FlowFeatureServiceBase {
public:
    // The context says how the player came to the property.
    PropertyTileFeatureJunctionDeedCardCollection(WorldSceneServices& services, const board::IPropertyTileInfo& tile, std::string context);

    void RebuildFeatures() override;

private:
    void AddProperty(const board::IPropertyTileInfo& tile, const std::string& context);
    void AddDuplicate(const board::IPropertyTileInfo& tile, const std::string& context);
    void AddNewDeed(const board::IPropertyTileInfo& tile);
    bool IsOnLastLevel(const board::IPropertyTileInfo& tile) const;
    void QueueCompletion(const board::IPropertyTileInfo& tile);
    void AddToFeatureQueue(framework::FlowState& state, int priority);

    WorldSceneServices& m_services;
    const board::IPropertyTileInfo& m_currentTileInfo;
    const std::string m_context;
};

// Runs the ceremonies that a visit to a property has lined up, and keeps the HUD away in between.
class FSPropertyFeatureJunction : public FSWorldFeatureJunction {
public:
    FSPropertyFeatureJunction(WorldSceneServices& services, framework::FlowFeatureServiceBase& featureService)
        : FSWorldFeatureJunction(services, featureService, HideWorldHUD(2)) {}
};

struct PropertyTileFeatureJunctionFactory {
    // The visit to a tile; none for a tile that is no property.
    static engine::Maybe<framework::FlowState> TryCreate(WorldSceneServices& services, const board::ITileInfo& tile,
                                                         const std::string& context);
    // The completion's ceremony for a player who left the game between the last deed and that ceremony.
    static engine::Maybe<framework::FlowState> TryCreateDueCompletion(WorldSceneServices& services);
};

}  // namespace world
