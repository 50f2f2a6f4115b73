#include "game/hud/profile_level_number_mono.h"

#include "engine/data/type_registry.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace hud {

static const engine::Registered<ProfileLevelNumberMono> s_profileLevelNumberMono;

void ProfileLevelNumberMono::Describe(engine::Fields& f) { f("LevelNumberText", LevelNumberText); }

}  // namespace hud
