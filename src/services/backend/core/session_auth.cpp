#include "services/backend/core/session_auth.h"

#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/core/exceptions.h"

namespace backend {

void AuthMiddleware::Authorise(HttpRequest& request, std::string credentials) const {
    const auto url = foundation::Url::Parse(request.Url);
    if (url && url->scheme != "https" && !url->IsLoopback()) {
        throw MiddlewareException("Refusing to send the session to " + url->host + " without encryption");
    }
    request.Headers.Set(m_headerName, std::move(credentials));
    request.Headers.Set("X-Game-Code", GameCode);
}

void NewSessionMiddleware::PrepareRequest(HttpRequest& request) const {
    if (SessionId.empty() || SessionSecret.empty()) {
        throw MiddlewareException("Attempting to perform new session auth with no sessionId or sessionSecret");
    }
    Authorise(request, "Basic " + foundation::ToBase64(SessionId + ":" + SessionSecret));
}

void SessionAuthMiddleware::PrepareRequest(HttpRequest& request) const {
    if (SessionToken.empty()) throw MiddlewareException("Attempting to perform authenticated request with no SessionToken");
    Authorise(request, "Bearer " + SessionToken);
}

std::shared_ptr<NewSessionMiddleware> SessionAuthFactory::CreateNewSessionMiddleware() const {
    return std::make_shared<NewSessionMiddleware>(m_headerName);
}

std::shared_ptr<SessionAuthMiddleware> SessionAuthFactory::CreateSessionAuthMiddleware() const {
    return std::make_shared<SessionAuthMiddleware>(m_headerName);
}

}  // namespace backend
