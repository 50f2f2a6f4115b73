#pragma once

#include <memory>
#include <string>

#include "game/framework/world_flow_bases.h"

namespace world_ui {

// Base of the menus. A menu deals with one message a frame.
class FSMenu : public world::FSWorldBase {
protected:
    using FSWorldBase::FSWorldBase;

    // Answers a message; false for one that means nothing to this menu.
    virtual bool Handle(const std::string& text, const IFlowMessage& message) = 0;

    ProcessResult ProcessMessage(const IFlowMessage& message) override {
        return Handle(message.AsString(), message) ? ProcessResult::OK_ActionedExclusive : ProcessResult::OK_Ignored;
    }
};

// A menu that the player has asked for, and that analytics hear of.
class FSChosenMenu : public FSMenu {
protected:
    using FSMenu::FSMenu;

    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }
};

// A view that stands alone over the darkened board.
class FVMenuPopup : public world::FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override { return world::HideWorldHUDBehindFade(1, 2); }
};

// The component of a popup whose view is a plain FVMenuPopup.
class FMMenuPopup : public world::FMWorldBase {
protected:
    using SceneObjects = engine::List<engine::Ref<engine::SceneObject>>;

    // Shows one face of a popup that has several. An object may belong to more than one.
    static void ShowOneFace(const std::vector<const SceneObjects*>& faces, std::size_t shown);

    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVMenuPopup>(*this); }
};

}  // namespace world_ui
