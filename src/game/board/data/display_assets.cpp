#include "game/board/data/display_assets.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/sprite.h"

namespace board {

static const engine::Registered<DeedCardConfigurationSO> s_deedCardConfiguration;
static const engine::Registered<MiniDeedCardConfigurationSO> s_miniDeedCardConfiguration;
static const engine::Registered<SocialTileConfigurationSO> s_socialTileConfiguration;

void TextMaterial::Describe(engine::Fields& f) { f("Colour", Colour)("OutlineColour", OutlineColour); }

void DeedCardConfigurationSO::Describe(engine::Fields& f) {
    f("TitleBackingImages", TitleBackingImages)("TitleBackingColours", TitleBackingColours)("TitleDeedTextColours", TitleDeedTextColours);
    f("PropertyNameMaterials", PropertyNameMaterials)("RewardsTextColours", RewardsTextColours)("TitleDeedKeys", TitleDeedKeys);
}

void MiniDeedCardConfigurationSO::CardSprites::Describe(engine::Fields& f) { f("Images", Images); }

void MiniDeedCardConfigurationSO::Describe(engine::Fields& f) { f("CardImages", CardImages)("PropertyIconSprites", PropertyIconSprites); }

void SocialTileCardConfig::Describe(engine::Fields& f) { f("CardTextKey", CardTextKey)("CardSprite", CardSprite); }

void SocialTileConfigurationSO::Describe(engine::Fields& f) { f("Configuration", Configuration); }

}  // namespace board
