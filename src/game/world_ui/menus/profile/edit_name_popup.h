#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class NamePickerMono;

class IEditNameActionListener {
public:
    virtual ~IEditNameActionListener() = default;

    // Called when the chosen name has taken the place of the partner account's first name.
    virtual void OnPlayerNameEdited() = 0;
};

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
    FSEditNamePopup(world::WorldSceneServices& services, IEditNameActionListener& listener)
        : Screen(services), m_editNameActionListener(listener) {}

protected:
    bool Handle(const std::string& text, const IFlowMessage& message) override;

private:
    void Save();

    IEditNameActionListener& m_editNameActionListener;
};

}  // namespace world_ui
