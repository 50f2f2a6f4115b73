#pragma once

#include "game/framework/hud_types.h"
#include "kit/presentation/shared_ui/arbitration_preferences.h"

namespace presentation {

// A screen's wish for an element of the board's HUD, and of a level's.
class WorldArbitrationPreferences : public HUDArbitrationPreferences<framework::WorldHUDTypes> {
public:
    using HUDArbitrationPreferences::HUDArbitrationPreferences;
};
class MatchGameArbitrationPreferences : public HUDArbitrationPreferences<framework::MatchHUDTypes> {};

}  // namespace presentation
