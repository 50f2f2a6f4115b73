#include "services/backend/core/authenticator.h"

#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "kit/framework/time/time_provider.h"

namespace backend {

GMCAuthenticator::GMCAuthenticator(ReAuthFunction reAuth, const IGMConfigProvider& config, const ISessionAuthFactory& factory,
                                   const framework::ITimeProvider& time)
    : m_reAuth(std::move(reAuth)),
      m_time(time),
      m_newSessionAuth(factory.CreateNewSessionMiddleware()),
      m_sessionAuth(factory.CreateSessionAuthMiddleware()) {
    m_newSessionAuth->GameCode = m_sessionAuth->GameCode = config.GameCode();
}

void GMCAuthenticator::SetSession(std::string id, std::string secret) {
    m_newSessionAuth->SessionId = std::move(id);
    m_newSessionAuth->SessionSecret = std::move(secret);
}

void GMCAuthenticator::SetSessionToken(std::string token, engine::DateTime expiry) {
    m_sessionAuth->SessionToken = std::move(token);
    m_sessionExpiry = expiry;
}

std::shared_ptr<const IHttpMiddleware> GMCAuthenticator::MiddlewareFor(AuthType auth) const {
    if (auth == AuthType::SessionAuth) return m_sessionAuth;
    if (auth == AuthType::NewSession) return m_newSessionAuth;
    return nullptr;
}

bool GMCAuthenticator::ShouldRefreshAuth() const { return m_sessionExpiry < m_time.UtcNow() + engine::TimeSpan::Seconds(30); }

engine::Task<> GMCAuthenticator::TriggerReauthIfNecessary(AuthType auth) {
    if (auth != AuthType::SessionAuth || !ShouldRefreshAuth()) co_return;
    // While another call renews the token, the one in hand serves on for its last half minute.
    if (!m_isRenewing || m_sessionExpiry <= m_time.UtcNow()) co_await TriggerReAuth();
}

engine::Task<ResponseType> GMCAuthenticator::TriggerReAuth() {
    if (!m_reAuth) co_return ResponseType::NetworkError;
    if (m_isRenewing) {
        while (m_isRenewing) co_await engine::NextFrame();
        co_return ResponseType::Success;
    }
    m_isRenewing = true;
    const engine::Undo done([this] { m_isRenewing = false; });
    co_return co_await m_reAuth();
}

}  // namespace backend
