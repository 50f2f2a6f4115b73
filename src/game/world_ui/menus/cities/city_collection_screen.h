#pragma once

#include "game/hud/bottom_bar_screen.h"
#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class CityScrollViewMono;

class FMCityCollectionScreen : public world::FMWorldBase {
public:
    engine::Ref<CityScrollViewMono> CityScrollView;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The tab of the cities: those that are built, the one being built, and those to come. Another tab takes its place.
class FSCityCollectionScreen : public framework::Screen<FSChosenMenu, FMCityCollectionScreen, world::FVWorldBase>,
                               public hud::IBottomBarScreen {
public:
    using Screen::Screen;

    std::string TabToFocus(std::string_view) const override;

protected:
    void StateUpdate_Active() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;
};

}  // namespace world_ui
