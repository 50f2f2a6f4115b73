#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/world/flow/small_popups.h"
#include "game/world_ui/hud/bottom_bar_screen.h"

namespace world_ui {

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

}  // namespace world_ui
