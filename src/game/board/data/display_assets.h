#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace engine {
class Sprite;
}

namespace board {

enum class PropertyGroupColorEnum;

// One for each colour of group, Brown first.
template <class T>
using ByGroupColour = engine::List<T>;

template <class T>
const T& OfColour(const ByGroupColour<T>& list, PropertyGroupColorEnum colour) {
    return list[static_cast<std::size_t>(colour) - 1];
}

// How letters are painted.
struct TextMaterial {
    engine::Colour Colour;
    engine::Colour OutlineColour;

    void Describe(engine::Fields& f);
};

// The look of a deed.
class DeedCardConfigurationSO : public engine::Asset {
public:
    ByGroupColour<std::shared_ptr<engine::Sprite>> TitleBackingImages;
    ByGroupColour<engine::Colour> TitleBackingColours;
    ByGroupColour<engine::Colour> TitleDeedTextColours;
    ByGroupColour<TextMaterial> PropertyNameMaterials;
    ByGroupColour<engine::Colour> RewardsTextColours;
    engine::List<std::string> TitleDeedKeys;  // by the property's level

    void Describe(engine::Fields& f) override;
};

// The look of the small deeds that stand for a group.
class MiniDeedCardConfigurationSO : public engine::Asset {
public:
    struct CardSprites {
        engine::List<std::shared_ptr<engine::Sprite>> Images;  // for one, two and three deeds

        void Describe(engine::Fields& f);
    };

    ByGroupColour<CardSprites> CardImages;
    engine::List<std::shared_ptr<engine::Sprite>> PropertyIconSprites;  // by the property's level

    void Describe(engine::Fields& f) override;
};

struct SocialTileCardConfig {
    std::string CardTextKey;
    std::shared_ptr<engine::Sprite> CardSprite;

    void Describe(engine::Fields& f);
};

// The card that a tile with a plain gift shows.
class SocialTileConfigurationSO : public engine::Asset {
public:
    engine::OrderedMap<int, SocialTileCardConfig> Configuration;  // by tile

    void Describe(engine::Fields& f) override;
};

}  // namespace board
