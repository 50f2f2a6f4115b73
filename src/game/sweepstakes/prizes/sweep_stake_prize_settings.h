#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace engine {
class Material;
class Sprite;
}  // namespace engine

namespace sweepstakes {

// How one collection and its prize look.
struct SweepStakePrizeSetting {
    engine::Shared<engine::Sprite> BackgroundSprite, ButtonBaseSprite, GiftCardSprite;
    engine::Shared<engine::Material> LabelMaterial;
    engine::List<std::shared_ptr<engine::Sprite>> StickerSprites, EmptyStickerSprites;  // by the sticker's place
    engine::Colour TextColour;

    void Describe(engine::Fields& f);
};

class SweepStakePrizeSettingsSO : public engine::Asset {
public:
    using SweepStakePrizeSettingsDictionary = engine::OrderedMap<std::string, SweepStakePrizeSetting>;

    SweepStakePrizeSettingsDictionary Dictionary;  // by the client's id of the prize: "redRedemption"

    void Describe(engine::Fields& f) override;
};

}  // namespace sweepstakes
