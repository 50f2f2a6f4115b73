#pragma once

#include "game/world_ui/menus/account/social_link_success_listener.h"
#include "game/world_ui/menus/menu_bases.h"
#include "rules/social/login_continuation.h"

namespace foundation {
class LocalisedTextLabel;
}

// The popups before and after a sign-in. The listener is the screen below them, which hears when the player is back.
namespace world_ui {

class FMSocialSignInButtonsPopup : public FMMenuPopup {
public:
    std::string StandardSignInTitleLocKey, StandardSignInDescriptionLocKey;
    std::string PromoPlaySignInTitleLocKey, PromoPlaySignInDescriptionLocKey;
    engine::Ref<foundation::LocalisedTextLabel> TitleText, DescriptionText;

    void SetPopupLocKeys(social::SocialSignInContext context) const;

    void Describe(engine::Fields& f) override;
};

// Lets the player choose with whom to sign in. One who is linked already only renews the sign-in.
class FSSocialSignInButtonsPopup : public framework::Screen<framework::Closable<FSMenu>, FMSocialSignInButtonsPopup> {
public:
    FSSocialSignInButtonsPopup(world::WorldSceneServices& services, engine::Maybe<ISocialLinkSuccessListener> listener,
                               social::SocialSignInContext context)
        : Screen(services), m_socialLinkSuccessListener(listener), m_signInContext(context) {}

protected:
    void StateEntry_Attaching() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    const engine::Maybe<ISocialLinkSuccessListener> m_socialLinkSuccessListener;
    const social::SocialSignInContext m_signInContext;
};

// A popup that can do without the shade behind it.
class FMSocialLinkPopup : public FMMenuPopup {
public:
    engine::Ref<engine::SceneObject> DarkeningLayer;

    void Describe(engine::Fields& f) override;
};

class FMSocialLinkSuccessPopup : public FMSocialLinkPopup {};

class FSSocialLinkSuccessPopup : public framework::Screen<FSMenu, FMSocialLinkSuccessPopup> {
public:
    FSSocialLinkSuccessPopup(world::WorldSceneServices& services, engine::Maybe<ISocialLinkSuccessListener> listener, bool fullSignIn,
                             bool shouldHideDarkeningLayer)
        : Screen(services),
          m_socialLinkSuccessListener(listener),
          m_fullSignIn(fullSignIn),
          m_shouldHideDarkeningLayer(shouldHideDarkeningLayer) {}

protected:
    void OnViewProvided() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    const engine::Maybe<ISocialLinkSuccessListener> m_socialLinkSuccessListener;
    const bool m_fullSignIn, m_shouldHideDarkeningLayer;
};

class FMSocialLinkFailPopup : public FMSocialLinkPopup {};

// Tells that a sign-in has failed. The player reads the same text whatever went wrong; the error goes to the log.
class FSSocialLinkFailPopup : public framework::Screen<FSMenu, FMSocialLinkFailPopup> {
public:
    FSSocialLinkFailPopup(world::WorldSceneServices& services, const std::string& errorString, bool shouldHideDarkeningLayer);

protected:
    void OnViewProvided() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    const bool m_shouldHideDarkeningLayer;
};

class FMTokenExpiredPopup : public FMMenuPopup {};

// Tells that the sign-in has run out. The context is what the player wanted it for.
class FSTokenExpiredPopup : public framework::Screen<framework::Closable<FSMenu>, FMTokenExpiredPopup> {
public:
    FSTokenExpiredPopup(world::WorldSceneServices& services, engine::Maybe<ISocialLinkSuccessListener> listener,
                        social::SocialSignInContext context)
        : Screen(services), m_socialLinkSuccessListener(listener), m_signInContext(context) {}

protected:
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    const engine::Maybe<ISocialLinkSuccessListener> m_socialLinkSuccessListener;
    const social::SocialSignInContext m_signInContext;
};

}  // namespace world_ui
