#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace engine {
class Template;
}

namespace world_ui {

class FMEditTokenPopup : public world::FMWorldBase {
public:
    engine::Shared<engine::Template> TokenButtonTemplate;
    engine::Ref<engine::SceneObject> GridLayout;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Lets the player choose among the tokens that they own, and see those that are still to be won.
class FSEditTokenPopup : public framework::Screen<FSChosenMenu, FMEditTokenPopup, class FVEditTokenPopup> {
public:
    using Screen::Screen;

protected:
    bool Handle(const std::string& text, const IFlowMessage& message) override;
};

}  // namespace world_ui
