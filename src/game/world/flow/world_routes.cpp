#include "game/world/flow/world_routes.h"

#include "game/shop/shop.h"
#include "game/world_ui/menus/cities/city_collection_screen.h"
#include "game/world_ui/menus/settings/world_settings_screen.h"
#include "game/world_ui/shards/shard_introductions.h"
#include "game/world_ui/shards/shard_inventory_screen.h"
#include "game/world_ui/social_log/social_log_screen.h"

namespace world_ui {

engine::Maybe<framework::FlowState> NewTabScreen(std::string_view message, world::WorldSceneServices& services) {
    engine::Life& life = *services.life;
    if (message == WorldHUDUtils::k_shopBtn) return life.New<shop::FSWorldShop>(services, "MetaHUDTab", /*useTabbedView*/ true);
    if (message == WorldHUDUtils::k_deedsBtn) return life.New<FSCityCollectionScreen>(services);
    if (message == WorldHUDUtils::k_settingsBtn) return life.New<FSWorldSettingsScreen>(services);
    if (message == WorldHUDUtils::k_socialBtn) return life.New<FSSocialLogScreen>(services);
    if (message == WorldHUDUtils::k_shardInventoryBtn) {
        if (IsShardTutorialDue(*services.shardsService)) return life.New<FSShardTutorialIntro>(services);
        return life.New<FSShardInventory>(services);
    }
    return {};
}

}  // namespace world_ui
