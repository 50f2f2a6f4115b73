#include "game/framework/hud_preferences.h"

#include "engine/data/type_registry.h"

namespace presentation {

namespace {

const engine::Registered<WorldArbitrationPreferences> s_world;
const engine::Registered<MatchGameArbitrationPreferences> s_matchGame;

}  // namespace

}  // namespace presentation
