#pragma once

#include "game/hud/bottom_bar_screen.h"
#include "game/world_ui/menus/account/social_link_success_listener.h"
#include "game/world_ui/menus/menu_bases.h"

namespace engine {
class Label;
}

namespace framework {
class UIToggleMono;
}

namespace presentation {
class UnreadMessageBadgeController;
class UnreadMessageBadgeMono;
}  // namespace presentation

namespace world_ui {

class FMWorldSettingsScreen : public world::FMWorldBase {
public:
    // A switch that is "on" shows its setting as off.
    engine::Ref<framework::UIToggleMono> ToggleMusic, ToggleSFX, ToggleHaptics, ToggleNotifications;
    engine::Ref<engine::SceneObject> ToggleLayoutGroup;
    engine::Ref<presentation::UnreadMessageBadgeMono> UnreadMessageBadge;
    engine::Ref<engine::Label> GMIDLabel, VersionLabel, ExperimentLabel, ZENDRYInfoLabel;
    engine::Ref<engine::SceneObject> SaveButton, SocialSignInInfoPanel;
    engine::Ref<engine::SceneObject> SocialSignInFBIcon, SocialSignInAppleIcon, SocialSignInGoogleIcon;
    engine::Ref<engine::SceneObject> MemoryWidget;  // for testers
    engine::Ref<engine::SceneObject> PromoPlayTermsButton;
    engine::Ref<engine::Label> PromoPlayTermsButtonText;

    void EnablePromoPlayTermsButton(const std::string& text) const;
    void DisablePromoPlayTermsButton() const;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The settings' tab: the switches, the help desk, the partner account, the terms, and the ids that the help desk asks for.
class FSWorldSettingsScreen : public framework::Screen<FSMenu, FMWorldSettingsScreen, class FVWorldSettingsScreen>,
                              public ISocialLinkSuccessListener,
                              public hud::IBottomBarScreen {
public:
    using Screen::Screen;

    void OnSocialLinkSuccessPopupDismissed(bool wasFullSignIn) override;
    std::string TabToFocus(std::string_view) const override;
    // The bottom bar is hidden here. When it comes back, "Home" is to be focused, as on the board.
    bool FocusesHomeWhenDetaching() const override { return true; }

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;
    bool Handle(const std::string& text, const IFlowMessage& message) override;

private:
    void SetUpPromoPlayTerms();
    void OpenAccount();
    void OpenSupport();
    FlowState& NotificationsPopup();
    void CopyToClipboard(const std::string& text);

    bool m_shouldReloadWorld = false;
    std::string m_promoPlayTermsURL;
};

// The view of the settings' tab, which can be seen under the popups that the tab opens.
class FVWorldSettingsScreen : public world::FVWorldBase {
public:
    explicit FVWorldSettingsScreen(FMWorldSettingsScreen& mono);
    ~FVWorldSettingsScreen() override;

    // Shows either the button to sign in, or with whom the player has signed in.
    void RefreshSignIn();

protected:
    PreferencesList SharedUIPrefs() const override;
    void StateEntry_Presenting() override;
    void StateExit_Dismissing() override;

private:
    void ShowIds();
    void ShowToggles();
    void OnNotificationsPermissionChanged(bool hasPermission);
    // Looks anew, since a sign-in that was given up here can still have linked the account.
    void OnSignInCompleted(const std::string&, const std::string&, const std::string&, bool, bool) { RefreshSignIn(); }

    FMWorldSettingsScreen& m_screen;
    std::unique_ptr<presentation::UnreadMessageBadgeController> m_unreadMessageBadgeController;
};

}  // namespace world_ui
