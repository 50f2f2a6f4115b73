#include "game/world_ui/menus/profile/profile_screen.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "game/presentation/profile/profile_image_views.h"
#include "game/world_ui/menus/account/sign_in_popups.h"
#include "game/world_ui/menus/profile/edit_profile_popup.h"
#include "game/world_ui/menus/profile/edit_token_popup.h"
#include "rules/account/game_account_service.h"
#include "rules/social/game_social_service.h"
#include "rules/social/image_downloader_service.h"
#include "rules/social/player_name_follower.h"
#include "services/content/game_content_service.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace world_ui {

static const engine::Registered<FMProfileScreen> s_profileScreen;

class FVProfileScreen : public FVMenuPopup {
public:
    explicit FVProfileScreen(FMProfileScreen& mono) : FVMenuPopup(mono), m_screen(mono) {}

    // Shows the player's picture and name anew. Those of the partner account change without an event.
    void Redraw() {
        if (!m_avatarViewController) return;
        m_avatarViewController->ShowAccount(m_services->accountService->Account());
        ShowName();
    }

protected:
    void OnServicesAvailable() override {
        content::ContentAbstractionSystem& cas = m_services->gameContentService->CAS();
        m_avatarViewController.emplace(cas, *m_services->imageDownloaderService, *m_screen.AvatarView);
        m_avatarViewController->FollowActiveAccount(*m_services->accountService);
        m_tokenViewController.emplace(cas, *m_screen.TokenView);
        m_tokenViewController->FollowActiveAccount(*m_services->accountService);
        m_profileFollower.emplace(*m_services->accountService, [this] { ShowName(); });
    }

    void StateExit_Dismissing() override {
        FVMenuPopup::StateExit_Dismissing();
        m_avatarViewController.reset();
        m_tokenViewController.reset();
        m_profileFollower.reset();
    }

private:
    void ShowName() { m_screen.PlayerNameText->SetText(m_services->accountService->Account().PlayerProfile().GetDisplayName()); }

    FMProfileScreen& m_screen;
    std::optional<presentation::ProfileAvatarViewController> m_avatarViewController;
    std::optional<presentation::ProfileTokenViewController> m_tokenViewController;
    std::optional<social::PlayerNameFollower> m_profileFollower;
};

void FMProfileScreen::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("AvatarView", AvatarView)("TokenView", TokenView)("PlayerNameText", PlayerNameText);
}

std::unique_ptr<framework::FlowView> FMProfileScreen::CreateFlowView() { return std::make_unique<FVProfileScreen>(*this); }

void FSProfileScreen::StateFirstEntry_Active() {
    FSChosenMenu::StateFirstEntry_Active();
    if (m_services.gameSocialService->IsSocialNetworkLinked()) RefreshTokens();
}

engine::Task<> FSProfileScreen::RefreshTokens() {
    m_signInRequired = co_await m_services.gameSocialService->RefreshTokens() == promo_play::TokenRenewal::Refused;
}

engine::Task<> FSProfileScreen::RefreshSocialProfile() {
    co_await m_services.gameSocialService->GetSocialProfile(false);
    View()->Redraw();
}

void FSProfileScreen::StateUpdate_Active() {
    if (std::exchange(m_signInRequired, false)) {
        Stack()->Push(NewState<FSTokenExpiredPopup>(*this, social::SocialSignInContext::Settings));
    } else {
        FSChosenMenu::StateUpdate_Active();
    }
}

bool FSProfileScreen::Handle(const std::string& text, const IFlowMessage&) {
    if (text == "CloseButtonPressed") {
        Stack()->Pop();
    } else if (text == "AvatarButtonPressed") {
        Stack()->Push(NewState<FSEditProfilePopup>());
    } else if (text == "TokenButtonPressed") {
        Stack()->Push(NewState<FSEditTokenPopup>());
    } else {
        return false;
    }
    return true;
}

}  // namespace world_ui
