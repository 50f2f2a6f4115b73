#include "game/world_ui/hud/world_hud_mono.h"

#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "game/presentation/counters/currency_views.h"
#include "game/presentation/profile/profile_image_views.h"
#include "game/world_ui/hud/bottom_bar_settings.h"
#include "game/world_ui/hud/profile_level_number_mono.h"
#include "game/world_ui/hud/rolls_button.h"
#include "game/world_ui/medallions/medallion_holders.h"
#include "kit/presentation/currency_stream/inventory_stream_destination_mono.h"

namespace world_ui {

static const engine::Registered<WorldHUDMono> s_worldHUDMono;

void WorldHUDTopBarSettings::Describe(engine::Fields& f) {
    f("AvatarViewMono", AvatarViewMono)("ProfileLevelNumberMono", ProfileLevelNumberMono)("CurrencyViewMonos", CurrencyViewMonos);
}

void WorldHUDMono::Describe(engine::Fields& f) {
    SharedUIMono::Describe(f);
    f("BottomBarSettings", BottomBarSettings)("TopBarSettings", TopBarSettings)("MedallionHolderMono", MedallionHolderMono);
    f("MatchLevelButton", MatchLevelButton)("InventoryTypeDestinationDictionary", InventoryTypeDestinationDictionary);
    f("RollsButtonMono", RollsButtonMono)("DarkeningCanvas", DarkeningCanvas)("ConditionalUI", ConditionalUI);
    f("MetaHowToButton", MetaHowToButton);
}

}  // namespace world_ui
