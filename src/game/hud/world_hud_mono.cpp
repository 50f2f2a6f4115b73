#include "game/hud/world_hud_mono.h"

#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "game/hud/bottom_bar_settings.h"
#include "game/hud/medallions/medallion_holders.h"
#include "game/hud/profile_level_number_mono.h"
#include "game/hud/rolls_button.h"
#include "game/presentation/counters/currency_views.h"
#include "game/presentation/profile/profile_image_views.h"
#include "kit/presentation/currency_stream/inventory_stream_destination_mono.h"

namespace hud {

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

}  // namespace hud
