#include "game/world/flow/world_routes.h"

#include "game/hud/world_hud_utils.h"
#include "game/shop/shop.h"
#include "game/world/flow/level_entry_route.h"
#include "game/world/flow/rolling.h"
#include "game/world/flow/small_popups.h"
#include "game/world/flow/world_idle.h"
#include "game/world_ui/menus/cities/city_collection_screen.h"
#include "game/world_ui/menus/settings/world_settings_screen.h"
#include "game/world_ui/shards/shard_introductions.h"
#include "game/world_ui/shards/shard_inventory_screen.h"
#include "game/world_ui/social_log/social_log_screen.h"
#include "rules/board/runtime/board_service.h"

namespace world {

template <class State, class... Args>
framework::FlowState& WorldRoutes::New(Args&&... args) {
    return m_services.life->New<State>(m_services, std::forward<Args>(args)...);
}

engine::Maybe<framework::FlowState> WorldRoutes::TryGetTab(std::string_view message) {
    using Tabs = hud::WorldHUDUtils;
    if (message == Tabs::k_shopBtn) return New<shop::FSWorldShop>("MetaHUDTab", /*useTabbedView*/ true);
    if (message == Tabs::k_deedsBtn) return New<world_ui::FSCityCollectionScreen>();
    if (message == Tabs::k_settingsBtn) return New<world_ui::FSWorldSettingsScreen>();
    if (message == Tabs::k_socialBtn) return New<world_ui::FSSocialLogScreen>();
    if (message == Tabs::k_shardInventoryBtn) {
        if (world_ui::IsShardTutorialDue(*m_services.shardsService)) return New<world_ui::FSShardTutorialIntro>();
        return New<world_ui::FSShardInventory>();
    }
    return {};
}

framework::FlowState& WorldRoutes::ToLevel() { return New<FSGoingToLevelEntryFlow>(); }

framework::FlowState& WorldRoutes::TakeDiceAndRoll() {
    if (m_services.boardService->RollActionPurchaseHandler().TryHandleRollActionPurchase()) return New<FSRolling>();
    return CreateOutOfDice(m_services);
}

bool WorldRoutes::IsIdleBoard(const framework::FlowState& state) const {
    return dynamic_cast<const FSWaitForWorldSceneInput*>(&state) != nullptr;
}

}  // namespace world
