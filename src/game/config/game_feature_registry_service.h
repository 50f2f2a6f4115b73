#pragma once

#include "engine/base/list.h"
#include "kit/framework/services/service.h"

namespace config {

// One of the features that a player can meet beside the levels and the board: the win streak, the shop, live events.
class IGameFeature {
public:
    virtual ~IGameFeature() = default;
};

// Who wants something of all features asks here. They stand in the order in which they were registered.
class GameFeatureRegistryService : public framework::IService {
public:
    void RegisterFeature(IGameFeature& feature) { m_features.Add(&feature); }
    const engine::List<IGameFeature*>& Features() const { return m_features; }

private:
    engine::List<IGameFeature*> m_features;
};

}  // namespace config
