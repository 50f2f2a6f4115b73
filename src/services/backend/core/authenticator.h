#pragma once

#include <functional>
#include <memory>

#include "engine/base/date_time.h"
#include "engine/base/task.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/routes.h"
#include "services/backend/core/session_auth.h"

namespace framework {
class ITimeProvider;
}

namespace backend {

// One player's session: what its requests carry, and when it has to be renewed. The token lives only here, never on the device.
class GMCAuthenticator : public engine::Living {
public:
    using ReAuthFunction = std::function<engine::Task<ResponseType>()>;

    GMCAuthenticator(ReAuthFunction reAuth, const IGMConfigProvider& config, const ISessionAuthFactory& factory,
                     const framework::ITimeProvider& time);
    ~GMCAuthenticator() override { MarkDead(); }  // a renewal under way uses the members as it ends

    const std::string& SessionId() const { return m_newSessionAuth->SessionId; }
    const std::string& SessionSecret() const { return m_newSessionAuth->SessionSecret; }
    const std::string& SessionToken() const { return m_sessionAuth->SessionToken; }
    void SetSession(std::string id, std::string secret);
    void SetSessionToken(std::string token, engine::DateTime expiry);
    engine::DateTime SessionExpiry() const { return m_sessionExpiry; }

    // What gives a request its credentials; none for NoAuth.
    std::shared_ptr<const IHttpMiddleware> MiddlewareFor(AuthType auth) const;

    // Whether a new token is due: the old one runs out within half a minute, or there is none.
    bool ShouldRefreshAuth() const;
    engine::Task<> TriggerReauthIfNecessary(AuthType auth);
    // Gets a new token. One renewal serves all who ask while it is under way.
    engine::Task<ResponseType> TriggerReAuth();
    bool IsRenewing() const { return m_isRenewing; }

private:
    const ReAuthFunction m_reAuth;
    const framework::ITimeProvider& m_time;
    const std::shared_ptr<NewSessionMiddleware> m_newSessionAuth;
    const std::shared_ptr<SessionAuthMiddleware> m_sessionAuth;
    engine::DateTime m_sessionExpiry;
    bool m_isRenewing = false;
};

}  // namespace backend
