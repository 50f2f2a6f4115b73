#pragma once

#include <functional>

#include "services/backend/social/social_linker.h"
#include "services/backend/social/social_logger.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"

namespace engine {
class SceneObject;
}

namespace promo_play {

using ZendryAuthSocialLinker = backend::SocialLinkerOf<backend::SocialNetwork::Zendry>;

// Signs the player in with the partner. The backend treats the partner's account as a social network's, and takes its identity
// token.
class ZendryAuthLogger : public engine::Living, public backend::SocialLogger {
public:
    ZendryAuthLogger(ZendrySignInContext& context, bool useFacebookClientLogin)
        : m_context(context), m_authenticator(context, useFacebookClientLogin) {}

    // The authenticator, for its switches, its cancellation token, a pending redirect and the reasons of failures.
    ZendryAuthenticator& Authenticator() { return m_authenticator; }
    // Chooses whom the player signs in with. The choice holds for every authenticator of the app.
    void SetIdentityProvider(ZendryIdentityProvider provider) { m_context.identityProvider = provider; }
    std::string IdentityProvider() const { return m_context.IdentityProviderText(); }
    void RegisterWebviewController(ZendryAuthWebviewController& controller);
    // Makes a popup with a web view for each sign-in, if it is set.
    std::function<engine::Maybe<engine::SceneObject>()> CreatePopupDelegate;

    engine::Task<> Init() override;
    // Signs the player in; by refreshing the tokens, if that works. Whatever goes wrong is Cancelled.
    engine::Task<backend::LoginResult> Login() override;
    void Logout() override { ClearLastReceivedToken(); }

    bool IsLoggedIn() const override { return !IsTokenUnavailable(); }
    bool IsTokenUnavailable() const override { return Token().empty(); }
    std::optional<std::string> Id() const override { return ""; }
    std::string Token() const override { return m_authenticator.GetIdToken(); }
    void ClearLastReceivedToken() override { m_authenticator.ClearTokens(); }

private:
    ZendrySignInContext& m_context;
    ZendryAuthenticator m_authenticator;
    engine::Ref<ZendryAuthWebviewController> m_webViewController;
};

}  // namespace promo_play
