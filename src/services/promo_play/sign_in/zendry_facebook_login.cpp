/*
 * Signs in through the network's SDK and exchanges the access token it gives for the partner's own
 * tokens, which go into the context's store. A login that the SDK still holds is tried first, and
 * the player is asked only if there is none or the exchange has ended it. The SDK has to be
 * initialised before its login state is looked at, so Login awaits Init before all else.
 */
#include "services/promo_play/sign_in/zendry_facebook_login.h"

#include "engine/data/fields.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/sign_in/sign_in_platform.h"
#include "services/promo_play/sign_in/zendry_auth_flow.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"
#include "services/promo_play/try_deserialise.h"

namespace promo_play {

namespace {

constexpr int k_exchangeTimeoutSeconds = 20;

// The token is optional because it is taken from CurrentAccessToken as it comes, and the SDK may
// have none.
struct FacebookLoginRequestModel {
    std::optional<std::string> token;

    void Describe(engine::Fields& f) { f("token", token); }
};

struct FacebookLoginResponseModel {
    std::string accessToken, idToken, refreshToken;
    int expiresIn = 0;

    void Describe(engine::Fields& f) {
        f("accessToken", accessToken)("idToken", idToken)("refreshToken", refreshToken)("expiresIn", expiresIn);
    }
};

void LogLogin(const std::string& text) { engine::WriteLog(engine::LogLevel::Info, "ZendryFacebookLogin " + text); }

}  // namespace

engine::Task<bool> ZendryFacebookLogin::Login() {
    LogLogin("Login called");
    co_await Init();
    // The network remembers whoever signed in last on this device. Without his tokens it may be somebody else who signs in now.
    if (m_sdk.IsLoggedIn() && m_context.tokens.AccessToken().empty()) m_sdk.LogOut();
    if (m_sdk.IsLoggedIn()) {
        const bool hasTokens = co_await ExchangeToken();
        // ExchangeToken logs out of the network when the token is refused. If the login is still
        // there after a failure, the cause was something else, such as a lost connection, and
        // asking the player again wouldn't help. If it is gone, the code goes on to a new login.
        if (hasTokens || m_sdk.IsLoggedIn()) co_return hasTokens;
    }
    LogLogin("Facebook is not logged in");
    if (!co_await LoginFacebook()) {
        LogLogin("Login, LoginFacebook failed");
        co_return false;
    }
    // This exchange isn't repeated: a refusal of a login just made ends the attempt.
    co_return co_await ExchangeToken();
}

engine::Task<> ZendryFacebookLogin::Init() {
    LogLogin("Init called");
    if (m_sdk.IsInitialised()) co_return LogLogin("Already initialised");
    co_await m_sdk.Initialise();
    LogLogin("Initialisation complete");
}

engine::Task<bool> ZendryFacebookLogin::LoginFacebook() {
    LogLogin("LoginFacebook called");
    const engine::List<std::string> permissions{"public_profile"};
    const IFacebookSdk::LoginResult result = co_await m_sdk.LogInWithReadPermissions(permissions);
    if (!result.error.empty()) {
        LogLogin("LoginFacebook error: " + result.error);
        // A login that outlasts the error is dropped, or the next call of Login would take it up
        // without asking the player.
        if (m_sdk.IsLoggedIn()) m_sdk.LogOut();
        co_return false;
    }
    if (result.cancelled) LogLogin("LoginFacebook cancelled");
    // An answer with neither error nor cancellation still fails if it brings no access token.
    co_return !result.cancelled && result.accessToken;
}

engine::Task<bool> ZendryFacebookLogin::ExchangeToken() {
    LogLogin("ExchangeToken called");
    backend::HttpRequestBuilder request;
    request.Post(foundation::Json::Serialize(FacebookLoginRequestModel{m_sdk.CurrentAccessToken()}));
    request.WithUrl(m_context.configuration.apiBaseUrl + "/login/v1/auth/facebook/token");
    request.AddHeader("Content-Type", "application/json").WithTimeoutSeconds(k_exchangeTimeoutSeconds);
    const backend::HttpResponse response = co_await m_context.requests.SendRequest(request.Build());
    LogLogin("ExchangeToken response: " + std::to_string(response.ResultCode));
    if (backend::IsRefusal(response.ResultCode)) m_sdk.LogOut();  // a refused token may mean that the network has ended this login

    const auto tokens = response.Success() ? TryDeserialise<FacebookLoginResponseModel>(response.Body) : std::nullopt;
    // A failed request and a body that gives no model both end here, before the store is touched.
    if (!tokens) co_return false;
    m_context.tokens.Store(tokens->accessToken, tokens->idToken, tokens->refreshToken);
    // The result is true only with all three tokens; an empty refreshToken alone makes it false.
    const bool allTokensPresent = !tokens->accessToken.empty() && !tokens->idToken.empty() && !tokens->refreshToken.empty();
    LogLogin(std::string("UpdateTokens allTokensPresent: ") + (allTokensPresent ? "True" : "False"));
    co_return allTokensPresent;
}

}  // namespace promo_play
