#pragma once

#include <memory>
#include <string>

#include "services/backend/transport/http_request.h"

namespace backend {

// Says who is asking, and for which game. It refuses a request that would carry that over the network in the clear.
class AuthMiddleware : public IHttpMiddleware {
public:
    explicit AuthMiddleware(std::string headerName) : m_headerName(std::move(headerName)) {}

    std::string GameCode;

protected:
    void Authorise(HttpRequest& request, std::string credentials) const;

private:
    std::string m_headerName;
};

// Signs the request that renews a session.
class NewSessionMiddleware : public AuthMiddleware {
public:
    using AuthMiddleware::AuthMiddleware;
    void PrepareRequest(HttpRequest& request) const override;

    std::string SessionId;
    std::string SessionSecret;
};

// Signs every request within a session.
class SessionAuthMiddleware : public AuthMiddleware {
public:
    using AuthMiddleware::AuthMiddleware;
    void PrepareRequest(HttpRequest& request) const override;

    std::string SessionToken;
};

// Makes the middleware that signs a game's requests. A game whose requests are authenticated in another way has a factory of its
// own.
class ISessionAuthFactory {
public:
    virtual ~ISessionAuthFactory() = default;
    virtual std::shared_ptr<NewSessionMiddleware> CreateNewSessionMiddleware() const = 0;
    virtual std::shared_ptr<SessionAuthMiddleware> CreateSessionAuthMiddleware() const = 0;
};

class SessionAuthFactory : public ISessionAuthFactory {
public:
    explicit SessionAuthFactory(std::string headerName = "Authorization") : m_headerName(std::move(headerName)) {}

    std::shared_ptr<NewSessionMiddleware> CreateNewSessionMiddleware() const override;
    std::shared_ptr<SessionAuthMiddleware> CreateSessionAuthMiddleware() const override;

private:
    std::string m_headerName;
};

}  // namespace backend
