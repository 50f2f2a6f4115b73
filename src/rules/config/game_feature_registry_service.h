#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace config {

// One of the features that a player can meet beside the levels and the board: the win streak, the shop, live events.
class IGameFeature {
public:
    virtual ~IGameFeature() = default;
};

// Lists all features for those who want something of each. They stand in the order in which they were registered.
class GameFeatureRegistryService : public framework::IService {
public:
    void RegisterGameFeature(IGameFeature& feature) { m_gameFeatures.Add(&feature); }
    const engine::List<IGameFeature*>& GameFeatures() const { return m_gameFeatures; }

    // The first feature that is a T.
    template <class T>
    engine::Maybe<T> TryGetGameFeature() const {
        for (IGameFeature* feature : m_gameFeatures) {
            if (auto* found = dynamic_cast<T*>(feature)) return found;
        }
        return {};
    }

private:
    engine::List<IGameFeature*> m_gameFeatures;
};

}  // namespace config
