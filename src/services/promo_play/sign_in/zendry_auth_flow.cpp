/*
 * Builds the requests of an OAuth 2.0 sign-in with an authorization code and PKCE, and reads the
 * answers; sending them is left to the caller. An attempt gives the page's address, then checks
 * the redirect and takes its code, then makes the token request from that code. State and verifier
 * must stay the same through all these steps, which is why an attempt can be put into the cache
 * and taken up again. A refresh needs neither, so its request is made from the context alone.
 */
#include "services/promo_play/sign_in/zendry_auth_flow.h"

#include "engine/base/text.h"
#include "engine/data/value.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/files/digest.h"
#include "services/backend/transport/http_response.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace promo_play {

namespace {

std::string OAuthErrorName(std::string_view code) {
    std::string name;
    for (const std::string& word : engine::Split(code, '_')) {
        // An empty word, as a double underscore may give, has to be skipped because substr(1)
        // throws on an empty string. "invalid_grant" becomes "InvalidGrant".
        if (!word.empty()) name += engine::ToUpper(word.substr(0, 1)) + word.substr(1);
    }
    return name;
}

// The parser's complaint could quote a token, so it goes nowhere.
engine::Value JsonOrNull(std::string_view body) {
    try {
        return engine::ParseForeignJson(body);
    } catch (const engine::DataError&) {
        return {};
    }
}

// A missing member and one of another type, such as a number, both read as empty, so callers have
// one case to check.
std::string TextMember(const engine::Value& object, std::string_view name) {
    const engine::Value* const member = object.Find(name);
    return member && member->IsText() ? member->AsText() : std::string();
}

backend::HttpRequest TokenRouteRequest(const ZendrySignInContext& context, foundation::Query form) {
    form.Set("client_id", context.ClientId());
    return backend::HttpRequestBuilder()
        .Post(foundation::QueryText(form))
        .WithUrl(context.configuration.baseAuthUrl + "/oauth2/token")
        .AddHeader("Content-Type", "application/x-www-form-urlencoded")
        .WithTimeoutSeconds(backend::HttpRequest::k_defaultHttpRequestTimeout)
        .Build();
}

}  // namespace

OAuthError::OAuthError(Step step, std::string_view code, const std::string& description)
    : Error(description), step(step), name(OAuthErrorName(code)) {}

TokenResponse TokenResponse::Read(std::string_view body) {
    const engine::Value answer = JsonOrNull(body);
    return {TextMember(answer, "access_token"), TextMember(answer, "id_token"), TextMember(answer, "refresh_token")};
}

// A success is returned even when it lacks tokens, so the caller still has to look at the access
// token. The network is checked before the body, as without a connection there is no refusal to
// read.
TokenResponse TokenResponse::Of(const backend::HttpResponse& response) {
    if (response.Success()) return Read(response.Body);
    if (!response.NetworkSuccess()) throw engine::Error(response.ErrorResultString);
    const engine::Value refusal = JsonOrNull(response.Body);
    const std::string code = TextMember(refusal, "error");
    // Without an OAuth error code, for example when the body is an HTML page, only the status can
    // be reported, and as a plain error.
    if (code.empty()) throw engine::Error("The sign-in server answered with status " + std::to_string(response.ResultCode));
    throw OAuthError(OAuthError::Step::Token, code, TextMember(refusal, "error_description"));
}

// 16 random bytes make a state of 32 hex digits. 32 bytes make a verifier of 43 base64url
// characters, not counting any padding, which is the shortest that PKCE allows.
ZendryAuthFlow::ZendryAuthFlow(const ZendrySignInContext& context, std::string redirectUri)
    : m_context(context),
      m_redirectUri(std::move(redirectUri)),
      m_state(foundation::HexText(foundation::RandomBytes(16))),
      m_codeVerifier(foundation::ToBase64Url(foundation::RandomBytes(32))) {}

void ZendryAuthFlow::StoreInCache() const { m_context.cache.SetCacheValues(m_codeVerifier, m_state); }

void ZendryAuthFlow::TakeFromCache() {
    m_codeVerifier = m_context.cache.GetCacheValues().codeVerifier;
    m_state = m_context.cache.GetCacheValues().state;
    // Has to come last: GetCacheValues refers to the live record, which this empties. It clears
    // the stored context too, so whoever needs that must read it before.
    m_context.cache.ResetCache();
}

// Only the SHA-256 hash of the verifier goes into the address; the verifier itself follows in
// TokenRequest. The response mode "query" puts the answer into the part of the redirect that
// CodeOf reads.
std::string ZendryAuthFlow::AuthorizationUrl() const {
    return m_context.configuration.baseAuthUrl + "/oauth2/authorize?" +
           foundation::QueryText({{"client_id", m_context.ClientId()},
                                  {"redirect_uri", m_redirectUri},
                                  {"response_type", "code"},
                                  {"scope", "openid"},
                                  {"state", m_state},
                                  {"code_challenge", foundation::ToBase64Url(foundation::Sha256(m_codeVerifier))},
                                  {"code_challenge_method", "S256"},
                                  {"response_mode", "query"},
                                  {"identity_provider", m_context.IdentityProviderText()}});
}

std::string ZendryAuthFlow::CodeOf(std::string_view redirectUrl) const {
    const std::optional<foundation::Url> url = foundation::Url::Parse(redirectUrl);
    // A link that can't be parsed is treated as one without a query, so it ends in the error about
    // the state below.
    foundation::Query query = foundation::ParseQuery(url ? url->query : "");
    if (query.Contains("error")) {
        const std::string description = query["error_description"];
        throw OAuthError(OAuthError::Step::Authorize, query["error"], description);
    }
    // The check for an empty state matters after TakeFromCache on an empty cache: a redirect
    // without a state would otherwise match it.
    if (m_state.empty() || query["state"] != m_state) throw engine::Error("The redirect doesn't belong to this sign-in");
    if (query["code"].empty()) throw engine::Error("The redirect has no authorization code");
    return query["code"];
}

// OAuth wants the same redirect address here as in the authorization request. The server hashes
// the verifier and compares the result with the challenge it got earlier.
backend::HttpRequest ZendryAuthFlow::TokenRequest(const std::string& code) const {
    return TokenRouteRequest(
        m_context,
        {{"grant_type", "authorization_code"}, {"redirect_uri", m_redirectUri}, {"code", code}, {"code_verifier", m_codeVerifier}});
}

backend::HttpRequest ZendryAuthFlow::RefreshRequest(const ZendrySignInContext& context, const std::string& refreshToken) {
    return TokenRouteRequest(context, {{"grant_type", "refresh_token"}, {"refresh_token", refreshToken}});
}

}  // namespace promo_play
