#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"

namespace engine {
class Sprite;
}

namespace board {

struct SocialTileCardConfig {
    std::string CardTextKey;
    engine::Shared<engine::Sprite> CardSprite;

    void Describe(engine::Fields& f);
};

// The card that a tile with a plain gift shows.
class SocialTileConfigurationSO : public engine::Asset {
public:
    engine::OrderedMap<int, SocialTileCardConfig> Configuration;  // by the tile's index on the board

    void Describe(engine::Fields& f) override;
};

}  // namespace board
