#include "rules/board/data/display_assets.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"

namespace board {

static const engine::Registered<SocialTileConfigurationSO> s_socialTileConfiguration;

void SocialTileCardConfig::Describe(engine::Fields& f) { f("CardTextKey", CardTextKey)("CardSprite", CardSprite); }

void SocialTileConfigurationSO::Describe(engine::Fields& f) { f("Configuration", Configuration); }

}  // namespace board
