/*
 * Names the fields of the prize looks for the engine's data system: the asset gives its
 * dictionary, and each entry in that describes its own sprites, material and text colour.
 */
#include "game/sweepstakes/prizes/sweep_stake_prize_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"

namespace sweepstakes {

static const engine::Registered<SweepStakePrizeSettingsSO> s_prizeSettings;

void SweepStakePrizeSetting::Describe(engine::Fields& f) {
    f("BackgroundSprite", BackgroundSprite)("ButtonBaseSprite", ButtonBaseSprite)("LabelMaterial", LabelMaterial);
    f("StickerSprites", StickerSprites)("EmptyStickerSprites", EmptyStickerSprites);
    f("GiftCardSprite", GiftCardSprite)("TextColour", TextColour);
}

void SweepStakePrizeSettingsSO::Describe(engine::Fields& f) { f("Dictionary", Dictionary); }

}  // namespace sweepstakes
