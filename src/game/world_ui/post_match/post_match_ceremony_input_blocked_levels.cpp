#include "game/world_ui/post_match/post_match_ceremony_input_blocked_levels.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace world_ui {

static const engine::Registered<PostMatchCeremonyInputBlockedLevels> s_inputBlockedLevels;

void PostMatchCeremonyInputBlockedLevels::Describe(engine::Fields& f) { f("InputBlockedLevels", InputBlockedLevels)("All", All); }

void PostMatchCeremonyInputBlockedLevelsRemote::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("input_blocked_levels", InputBlockedLevels)("All", All);
}

}  // namespace world_ui
