#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/hud/bottom_bar_screen.h"
#include "game/hud/world_hud_utils.h"
#include "kit/framework/flow/flow_stack.h"

namespace hud {

// Leads a tab that is shown back to the board or over to another tab, if the message says so.
template <class Tab, class View>
bool TryLeaveTab(Tab& shown, View& view, std::string_view message, world::WorldSceneServices& services) {
    if (message == WorldHUDUtils::k_homeBtn) {
        view.SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
        shown.Stack()->Pop();
        return true;
    }
    const auto next = message == shown.TabToFocus({}) ? nullptr : services.routes->TryGetTab(message);
    if (!next) return false;
    view.SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnExit);
    shown.Stack()->Swap(*next);
    return true;
}

// The view of a page above the bottom bar, whose tabs are its shared buttons.
class FVTabScreen : public framework::FVAnimatedArbitratedUI<world::FMArbitratedWorldPopup, world::WorldSceneServices> {
public:
    explicit FVTabScreen(world::FMArbitratedWorldPopup& mono) : FVAnimatedArbitratedUI(mono), m_page(mono) {}

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override;
    void StateEntry_Presenting() override;
    void StateEntry_Foregrounding() override;

private:
    const engine::Ref<world::FMWorldBase> m_page;
};

// The state of a tab's page: "Home" closes it, and another tab takes its place.
class FSTabScreen : public world::FSWorldBase, public IBottomBarScreen {
public:
    std::string TabToFocus(std::string_view) const override { return m_tab; }

protected:
    FSTabScreen(world::WorldSceneServices& services, std::string tab) : FSWorldBase(services), m_tab(std::move(tab)) {}

    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const std::string m_tab;
};

}  // namespace hud
