#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class NamePickerMono;

class FMEditNamePopup : public world::FMWorldBase {
public:
    engine::Ref<NamePickerMono> LeftNamePicker, RightNamePicker;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Lets the player put a name together from two wheels of words.
class FSEditNamePopup : public framework::Screen<FSChosenMenu, FMEditNamePopup, class FVEditNamePopup> {
public:
    // The listener is called when the chosen name has taken the place of the partner account's first name.
    FSEditNamePopup(world::WorldSceneServices& services, engine::Listener<> onFirstNameReplaced)
        : Screen(services), m_onFirstNameReplaced(onFirstNameReplaced) {}

protected:
    bool Handle(const std::string& text, const IFlowMessage& message) override;

private:
    void Save();

    const engine::Listener<> m_onFirstNameReplaced;
};

}  // namespace world_ui
