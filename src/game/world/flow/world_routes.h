#pragma once

#include <string_view>

#include "game/world_ui/hud/world_hud_utils.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/scenes/shared_ui_views.h"

namespace world {
struct WorldSceneServices;
}

// Makes the screens of the bottom bar's tabs. Each lies over the board, and takes the place of the one before.
namespace world_ui {

// The screen of a tab; none for any message but a tab's, and for "Home".
engine::Maybe<framework::FlowState> NewTabScreen(std::string_view message, world::WorldSceneServices& services);

// Leads a tab that is shown back to the board or over to another tab, if the message says so.
template <class Tab, class View>
bool TryLeaveTab(Tab& shown, View& view, std::string_view message, world::WorldSceneServices& services) {
    if (message == WorldHUDUtils::k_homeBtn) {
        view.SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
        shown.Stack()->Pop();
        return true;
    }
    const auto next = message == shown.TabToFocus({}) ? nullptr : NewTabScreen(message, services);
    if (!next) return false;
    view.SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnExit);
    shown.Stack()->Swap(*next);
    return true;
}

}  // namespace world_ui
