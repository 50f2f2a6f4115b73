#pragma once

#include <stop_token>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace promo_play {

struct TokenResponse;
class ZendryAuthWebviewController;

struct AuthCodeResponse {
    std::string code, state;
};

// Signs the player in with the partner and keeps the tokens fresh. It goes through the web view if it was given one, else
// through the social network's own login if that is chosen and allowed, else through a browser. Its tasks end with it.
class ZendryAuthenticator : public engine::Living {
public:
    // The web view hands the game what its page opens under this scheme.
    static constexpr const char* WebViewAuthCallbackUrl = "game://zendry-auth";

    ZendryAuthenticator(ZendrySignInContext& context, bool useFacebookClientLogin)
        : m_context(context), m_useFacebookClientLogin(useFacebookClientLogin) {}

    void SetForceExternalBrowserLogin(bool force) { m_forceExternalBrowserLogin = force; }
    void SetUseFacebookClientLogin(bool use) { m_useFacebookClientLogin = use; }
    void SetWebViewController(engine::Ref<ZendryAuthWebviewController> controller) { m_webViewController = controller; }
    // Sets a token that ends the wait for a browser.
    void SetCancellationToken(std::stop_token token) { m_cancellationToken = std::move(token); }
    // Lets the next sign-in by browser finish the one that the last run began, with the link that opened the game.
    void SetUsePendingLoginRedirect();

    // Signs in; true when new tokens are stored. Otherwise the old ones stay.
    engine::Task<bool> Authenticate();
    // Renews the tokens; without a refresh token that counts as refused. Whoever asks while new ones are on their way shares the answer.
    engine::Task<TokenRenewal> RefreshTokens();
    void ClearTokens() { m_context.tokens.Store({}, {}, {}); }
    const std::string& GetAccessToken() const { return m_context.tokens.AccessToken(); }
    const std::string& GetIdToken() const { return m_context.tokens.IdentityToken(); }

    // Why a sign-in by browser failed: the error's name and its description, or else a message.
    engine::Listeners<const std::string&, const std::string&> OnAuthCodeRequestException, OnAccessTokenRequestException;
    engine::Listeners<const std::string&> OnOtherException;

    // The authorization code and the state in a link; none when the link tells of an error or has no code.
    static std::optional<AuthCodeResponse> TryGetAuthCodeResponseFromDeepLink(std::string_view link);
    static bool IsDeepLinkAnAuthenticationRedirect(std::string_view link);

    // The web view's controller uses the next three. Any message ends the wait.
    bool WaitingForAuth() const { return m_waitingForAuth; }
    void StopWaitingForAuth() { m_waitingForAuth = false; }
    void OnWebViewData(const std::string& data);

private:
    engine::Task<bool> AuthenticateInWebView();
    engine::Task<bool> AuthenticateInBrowser();
    engine::Task<std::string> AwaitRedirect(std::string loginUrl, bool isResumed);
    engine::Task<TokenRenewal> RequestNewTokens();
    bool StoreTokens(TokenResponse tokens);

    ZendrySignInContext& m_context;
    engine::Ref<ZendryAuthWebviewController> m_webViewController;
    std::stop_token m_cancellationToken;
    bool m_useFacebookClientLogin;
    bool m_forceExternalBrowserLogin = false;
    bool m_useAuthenticationCache = false;

    bool m_waitingForAuth = false;
    std::string m_stateForAuth, m_authCodeFromWebView;
};

}  // namespace promo_play
