#pragma once

#include "game/world_ui/menus/account/social_link_success_listener.h"
#include "game/world_ui/menus/menu_bases.h"

namespace engine {
class Label;
}

namespace presentation {
class ProfileImageViewMono;
}

namespace world_ui {

class FMProfileScreen : public world::FMWorldBase {
public:
    engine::Ref<presentation::ProfileImageViewMono> AvatarView, TokenView;
    engine::Ref<engine::Label> PlayerNameText;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Shows the player's picture, name and token, and the way to change them. A player whose sign-in has run out is asked to renew it.
class FSProfileScreen : public framework::Screen<FSChosenMenu, FMProfileScreen, class FVProfileScreen>, public ISocialLinkSuccessListener {
public:
    using Screen::Screen;

    void OnSocialLinkSuccessPopupDismissed(bool) override { RefreshSocialProfile(); }

protected:
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    engine::Task<> RefreshTokens();
    engine::Task<> RefreshSocialProfile();

    bool m_signInRequired = false;
};

}  // namespace world_ui
