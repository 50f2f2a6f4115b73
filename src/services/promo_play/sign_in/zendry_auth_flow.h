#pragma once

#include <string>

#include "engine/base/log.h"
#include "services/backend/transport/http_request.h"

namespace backend {
struct HttpResponse;
}

namespace promo_play {

struct ZendrySignInContext;

// The sign-in server has said no, in the words of OAuth 2.0.
class OAuthError : public engine::Error {
public:
    enum class Step { Authorize, Token };

    // The code is the server's: "access_denied" has the name "AccessDenied".
    OAuthError(Step step, std::string_view code, const std::string& description);

    const Step step;
    const std::string name;
};

// What the token route answers. Whatever it lacks is empty, and so is all of an answer that can't be read.
struct TokenResponse {
    std::string accessToken, idToken, refreshToken;

    static TokenResponse Read(std::string_view body);
    // Reads the answer. Throws for all but a success: an OAuthError where the server has given its reason.
    static TokenResponse Of(const backend::HttpResponse& response);
};

// One attempt to sign in with an authorization code. The state ties the redirect to this attempt, and the verifier (PKCE) the
// code: a link that somebody else has made or caught is of no use. Neither may reach a log.
class ZendryAuthFlow {
public:
    // Begins an attempt with a new state and verifier.
    ZendryAuthFlow(const ZendrySignInContext& context, std::string redirectUri);

    // Keeps the attempt for the next run, should this one end while the player is in the browser.
    void StoreInCache() const;
    // Becomes the attempt that was stored, which can't be taken again.
    void TakeFromCache();

    std::string AuthorizationUrl() const;
    const std::string& State() const { return m_state; }
    // The code in a redirect; throws when that refuses, has no code or is another attempt's.
    std::string CodeOf(std::string_view redirectUrl) const;

    backend::HttpRequest TokenRequest(const std::string& code) const;
    static backend::HttpRequest RefreshRequest(const ZendrySignInContext& context, const std::string& refreshToken);

private:
    const ZendrySignInContext& m_context;
    const std::string m_redirectUri;
    std::string m_state, m_codeVerifier;
};

}  // namespace promo_play
