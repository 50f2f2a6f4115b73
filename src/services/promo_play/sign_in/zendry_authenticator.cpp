/*
 * Picks one of three ways to sign in and puts the resulting tokens into the context's shared
 * store. In the web view the code arrives through OnWebViewData while a task polls a flag; in a
 * browser it arrives as a redirect address that the flow checks. Only the browser's way tells
 * listeners why it failed, the others just return false. Refreshing runs apart from these, through
 * one task that the context holds.
 */
#include "services/promo_play/sign_in/zendry_authenticator.h"

#include "engine/base/main_loop.h"
#include "engine/base/waits.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/sign_in/auth_browser.h"
#include "services/promo_play/sign_in/zendry_auth_flow.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"
#include "services/promo_play/sign_in/zendry_facebook_login.h"

namespace promo_play {

static constexpr int k_browserLimitMinutes = 10;

void ZendryAuthenticator::SetUsePendingLoginRedirect() {
    const ZendryAuthenticationCache& cached = m_context.cache.GetCacheValues();
    // An attempt can only be finished with both values. If either is missing, the next sign-in
    // begins afresh.
    m_useAuthenticationCache = !cached.codeVerifier.empty() && !cached.state.empty();
}

engine::Task<bool> ZendryAuthenticator::Authenticate() {
    if (m_webViewController) co_return co_await AuthenticateInWebView();
    // The switch, the chosen provider and the presence of an SDK must all agree. Otherwise the
    // browser is used, where the provider still goes along in the address.
    if (m_useFacebookClientLogin && m_context.identityProvider == ZendryIdentityProvider::Facebook && m_context.facebook) {
        ZendryFacebookLogin login(m_context, *m_context.facebook);
        co_return co_await login.Login();
    }
    co_return co_await AuthenticateInBrowser();
}

engine::Task<bool> ZendryAuthenticator::AuthenticateInWebView() {
    const ZendryAuthFlow flow(m_context, WebViewAuthCallbackUrl);
    // Flag and state are set before the page opens, as OnWebViewData takes a code only during a
    // wait and only with this state.
    m_waitingForAuth = true;
    m_stateForAuth = flow.State();
    m_webViewController->SetAuth(*this);
    m_webViewController->OpenURL(flow.AuthorizationUrl());
    while (m_waitingForAuth) co_await engine::Yield();

    // The wait may have ended because the controller was destroyed, so it is checked once more.
    if (m_webViewController) {
        m_webViewController->DisconnectDataCallbacks();
        m_webViewController->SetWebViewVisibility(false);
    }
    m_stateForAuth.clear();
    // Empties the member as well, so that a later attempt can't pick up this code. No code means
    // that the wait was stopped or that the message was of no use.
    const std::string code = std::exchange(m_authCodeFromWebView, {});
    if (code.empty()) co_return false;
    const backend::HttpResponse response = co_await m_context.requests.SendRequest(flow.TokenRequest(code));
    co_return response.Success() && StoreTokens(TokenResponse::Read(response.Body));
}

void ZendryAuthenticator::OnWebViewData(const std::string& data) {
    if (m_waitingForAuth && data.starts_with("//zendry-auth?")) {
        const auto response = TryGetAuthCodeResponseFromDeepLink("game:" + data);
        if (response && response->state == m_stateForAuth) m_authCodeFromWebView = response->code;
    }
    m_waitingForAuth = false;
}

engine::Task<bool> ZendryAuthenticator::AuthenticateInBrowser() {
    // The flag is spent at once, so only one attempt resumes, even if that one fails.
    const bool isResumed = std::exchange(m_useAuthenticationCache, false);
    try {
        ZendryAuthFlow flow(m_context, m_context.configuration.authCallbackUrl);
        if (isResumed) {
            flow.TakeFromCache();
        } else {
            // Has to happen before the browser opens, since the game may be ended at any time
            // after that.
            flow.StoreInCache();
        }
        const std::string code = flow.CodeOf(co_await AwaitRedirect(flow.AuthorizationUrl(), isResumed));
        const backend::HttpResponse response = co_await m_context.requests.SendRequest(flow.TokenRequest(code));
        // AwaitRedirect heeds a cancellation only until the redirect is there. This catches one
        // that came during the token request, before anything is stored.
        if (m_cancellationToken.stop_requested()) throw engine::Cancelled("The sign-in was cancelled");
        // Unlike Read, Of throws on a refusal or a lost connection, which brings the reason to the
        // handlers below.
        co_return StoreTokens(TokenResponse::Of(response));
    } catch (const OAuthError& error) {
        (error.step == OAuthError::Step::Authorize ? OnAuthCodeRequestException : OnAccessTokenRequestException)(error.name, error.what());
    } catch (const engine::Error& error) {
        engine::WriteLog(engine::LogLevel::Warning, std::string("ZendryAuthenticator: ") + error.what());
        OnOtherException(error.what());
    }
    co_return false;
}

engine::Task<std::string> ZendryAuthenticator::AwaitRedirect(std::string loginUrl, bool isResumed) {
    QuorvelAndroidAuthBrowser browser(m_context, isResumed, m_forceExternalBrowserLogin);
    const auto redirect = browser.StartAsync(loginUrl);
    // A copy, so that a token set during the wait doesn't change which one is checked afterwards.
    const std::stop_token cancellation = m_cancellationToken;
    co_await engine::WhenAny(redirect, engine::WhenStopped(cancellation),
                             engine::Delay(m_context.clock, engine::TimeSpan::Minutes(k_browserLimitMinutes)));
    // More than one of the three may have ended by now. The order of the checks lets a
    // cancellation win over a redirect, and a redirect over the time limit.
    if (cancellation.stop_requested()) throw engine::Error("The sign-in was cancelled");
    if (!redirect.IsCompleted()) throw engine::Error("The sign-in has timed out");
    if (!redirect.Result()) throw engine::Error("The browser ended without an answer");
    co_return *redirect.Result();
}

// Renews the tokens. All callers share one request, as the partner may accept a refresh token only once.
engine::Task<TokenRenewal> ZendryAuthenticator::RefreshTokens() {
    // A reference to the context's own slot, so a task put here is found by the other
    // authenticators of that context.
    auto& renewal = m_context.renewal;
    // A finished task is replaced: a call during the request shares its answer, a call after it
    // sends a new one.
    if (!renewal || renewal->IsCompleted()) renewal = RequestNewTokens();
    return *renewal;
}

engine::Task<TokenRenewal> ZendryAuthenticator::RequestNewTokens() {
    // A copy, as it is compared with the store after the request.
    const std::string refreshToken = m_context.tokens.RefreshToken();
    if (refreshToken.empty()) co_return TokenRenewal::Refused;
    const backend::HttpResponse response = co_await m_context.requests.SendRequest(ZendryAuthFlow::RefreshRequest(m_context, refreshToken));
    // While the request was under way, the tokens may have been cleared, or replaced by another account's.
    if (m_context.tokens.RefreshToken() != refreshToken) co_return TokenRenewal::Unclear;
    // A failure other than a refusal says nothing about the refresh token, hence Unclear.
    if (!response.Success()) co_return backend::IsRefusal(response.ResultCode) ? TokenRenewal::Refused : TokenRenewal::Unclear;
    TokenResponse tokens = TokenResponse::Read(response.Body);
    // Tokens that the answer leaves out stay valid.
    if (tokens.refreshToken.empty()) tokens.refreshToken = refreshToken;
    if (tokens.idToken.empty()) tokens.idToken = m_context.tokens.IdentityToken();
    // A successful answer without an access token, or one that can't be read, leaves the store
    // alone and counts as Unclear.
    co_return StoreTokens(std::move(tokens)) ? TokenRenewal::Renewed : TokenRenewal::Unclear;
}

// Replaces all three tokens or none. An identity or refresh token that is missing is stored as
// empty, which is why RequestNewTokens fills such gaps first.
bool ZendryAuthenticator::StoreTokens(TokenResponse tokens) {
    if (tokens.accessToken.empty()) return false;
    m_context.tokens.Store(std::move(tokens.accessToken), std::move(tokens.idToken), std::move(tokens.refreshToken));
    return true;
}

std::optional<AuthCodeResponse> ZendryAuthenticator::TryGetAuthCodeResponseFromDeepLink(std::string_view link) {
    const std::optional<foundation::Url> url = foundation::Url::Parse(link);
    if (!url) return std::nullopt;
    foundation::Query query = foundation::ParseQuery(url->query);
    // Only the presence of "code" is checked, so "?code=" still gives a response, with an empty
    // code.
    if (query.Contains("error") || !query.Contains("code")) return std::nullopt;
    return AuthCodeResponse{query["code"], query["state"]};
}

// True means that the link carries a code, not that it belongs to the sign-in under way; the state
// is compared elsewhere.
bool ZendryAuthenticator::IsDeepLinkAnAuthenticationRedirect(std::string_view link) {
    const std::optional<AuthCodeResponse> response = TryGetAuthCodeResponseFromDeepLink(link);
    return response && !response->code.empty();
}

}  // namespace promo_play
