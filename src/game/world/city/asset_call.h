#pragma once

#include <memory>

#include "engine/data/operation.h"

namespace engine {
class Asset;
}

namespace world {

// A call that data makes on an asset, which reaches beyond the own template:
//
//     {"Target": "WORLD/CITY/TrafficSpawner", "Name": "SpawnAdditionalTraffic", "Integer": 1}
struct AssetCall : engine::OperationCall {
    engine::Shared<engine::Asset> target;

    // Makes the call; an error in it is logged.
    void Run() const;
    void Describe(engine::Fields& f);
};

}  // namespace world
