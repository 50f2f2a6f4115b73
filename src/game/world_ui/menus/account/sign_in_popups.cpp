#include "game/world_ui/menus/account/sign_in_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world_ui/menus/account/social_link_screen.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace world_ui {

static const engine::Registered<FMSocialSignInButtonsPopup> s_socialSignInButtonsPopup;
static const engine::Registered<FMSocialLinkSuccessPopup> s_socialLinkSuccessPopup;
static const engine::Registered<FMSocialLinkFailPopup> s_socialLinkFailPopup;
static const engine::Registered<FMTokenExpiredPopup> s_tokenExpiredPopup;

static std::optional<social::ZendryIdentityProvider> ProviderOfButton(std::string_view message) {
    if (message == "SignInWithApple") return social::ZendryIdentityProvider::SignInWithApple;
    if (message == "SignInWithFacebook") return social::ZendryIdentityProvider::Facebook;
    if (message == "SignInWithGoogle") return social::ZendryIdentityProvider::Google;
    return std::nullopt;
}

void FMSocialSignInButtonsPopup::Describe(engine::Fields& f) {
    FMMenuPopup::Describe(f);
    f("StandardSignInTitleLocKey", StandardSignInTitleLocKey)("StandardSignInDescriptionLocKey", StandardSignInDescriptionLocKey);
    f("PromoPlaySignInTitleLocKey", PromoPlaySignInTitleLocKey)("PromoPlaySignInDescriptionLocKey", PromoPlaySignInDescriptionLocKey);
    f("TitleText", TitleText)("DescriptionText", DescriptionText);
}

void FMSocialSignInButtonsPopup::SetPopupLocKeys(social::SocialSignInContext context) const {
    if (context == social::SocialSignInContext::Settings) {
        TitleText->LocaliseWithKey(StandardSignInTitleLocKey);
        DescriptionText->LocaliseWithKey(StandardSignInDescriptionLocKey);
    } else if (context == social::SocialSignInContext::PromoPlay) {
        TitleText->LocaliseWithKey(PromoPlaySignInTitleLocKey);
        DescriptionText->LocaliseWithKey(PromoPlaySignInDescriptionLocKey);
    } else {
        TitleText->SetText("");
        DescriptionText->SetText("");
    }
}

void FSSocialSignInButtonsPopup::StateEntry_Attaching() {
    Mono().SetPopupLocKeys(m_signInContext);
    FSMenu::StateEntry_Attaching();
}

bool FSSocialSignInButtonsPopup::Handle(const std::string& text, const IFlowMessage&) {
    const auto provider = ProviderOfButton(text);
    if (!provider) return false;
    const social::SocialLoginAttempt attempt{*provider, !m_services.gameSocialService->IsSocialNetworkLinked(), m_signInContext};
    Stack()->Swap(NewState<FSSocialLinkScreen>(m_socialLinkSuccessListener, attempt, /*shouldHideDarkeningLayer*/ false));
    return true;
}

void FMSocialLinkPopup::Describe(engine::Fields& f) {
    FMMenuPopup::Describe(f);
    f("DarkeningLayer", DarkeningLayer);
}

void FSSocialLinkSuccessPopup::OnViewProvided() {
    Mono().DarkeningLayer->SetActive(!m_shouldHideDarkeningLayer);
    FSMenu::OnViewProvided();
}

bool FSSocialLinkSuccessPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text != "Continue") return false;
    if (m_socialLinkSuccessListener) m_socialLinkSuccessListener->OnSocialLinkSuccessPopupDismissed(m_fullSignIn);
    Stack()->Pop();
    return true;
}

FSSocialLinkFailPopup::FSSocialLinkFailPopup(world::WorldSceneServices& services, const std::string& errorString,
                                             bool shouldHideDarkeningLayer)
    : Screen(services), m_shouldHideDarkeningLayer(shouldHideDarkeningLayer) {
    foundation::LogUtils::WarningLog("The sign-in has failed: " + errorString);
}

void FSSocialLinkFailPopup::OnViewProvided() {
    Mono().DarkeningLayer->SetActive(!m_shouldHideDarkeningLayer);
    FSMenu::OnViewProvided();
}

bool FSSocialLinkFailPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text != "Close") return false;
    Stack()->Pop();
    return true;
}

bool FSTokenExpiredPopup::Handle(const std::string& text, const IFlowMessage&) {
    if (text != "SignInButtonPressed") return false;
    Stack()->Swap(NewState<FSSocialSignInButtonsPopup>(m_socialLinkSuccessListener, m_signInContext));
    return true;
}

}  // namespace world_ui
