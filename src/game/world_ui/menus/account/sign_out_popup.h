#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class FMSocialSignOutPopup : public FMMenuPopup {
public:
    enum class State { Warning, Confirmation, Unsaved };

    SceneObjects WarningGraphics, ConfirmationGraphics, UnsavedGraphics;
    SceneObjects Buttons;
    engine::Ref<engine::SceneObject> BusyMarker;  // shown in place of the buttons while the player is being signed out

    void SetupView(State state) const;
    void ShowBusy(bool isBusy) const;

    void Describe(engine::Fields& f) override;
};

// Signs the player out, and asks twice before; a third time when the backend doesn't take what he has played, for the device forgets it. It
// stands in the place of the settings. Then the device is a new player's, who begins where all do.
class FSSocialSignOutPopup : public framework::Screen<FSMenu, FMSocialSignOutPopup> {
public:
    FSSocialSignOutPopup(world::WorldSceneServices& services, FMSocialSignOutPopup::State state) : Screen(services), m_state(state) {}

protected:
    void StateEntry_Attaching() override;
    void StateExit_Detaching() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    static constexpr float k_longestSendSeconds = 10;

    engine::Task<> SignOut();
    // Sends what the player has played to the backend; false when that fails or takes too long.
    engine::Task<bool> IsPlaySent();
    // The popup for a player whose game couldn't be sent. Without a network he has to connect first. With one he may sign out in
    // any case, since the backend may have shut him out.
    framework::FlowState& WhatKeepsHim();

    const FMSocialSignOutPopup::State m_state;
    bool m_playerConfirmed = false;
};

}  // namespace world_ui
