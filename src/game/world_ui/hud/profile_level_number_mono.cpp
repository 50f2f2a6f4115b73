#include "game/world_ui/hud/profile_level_number_mono.h"

#include "engine/data/type_registry.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace world_ui {

static const engine::Registered<ProfileLevelNumberMono> s_profileLevelNumberMono;

void ProfileLevelNumberMono::Describe(engine::Fields& f) { f("LevelNumberText", LevelNumberText); }

}  // namespace world_ui
