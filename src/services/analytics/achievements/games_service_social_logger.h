#pragma once

#include "services/analytics/achievements/games_service_bindings.h"
#include "services/backend/social/social_logger.h"

namespace analytics {

// Lets the store's service for games say who the player is at the backend. Its token is a code that is good once.
class GamesServiceSocialLogger : public engine::Living, public backend::SocialLogger {
public:
    explicit GamesServiceSocialLogger(GamesServiceBindings& bindings) : m_bindings(bindings) {}

    engine::Task<> Init() override { return engine::CompletedTask(); }
    engine::Task<backend::LoginResult> Login() override;
    void Logout() override { m_token.reset(); }

    bool IsLoggedIn() const override { return m_token.has_value(); }
    bool IsTokenUnavailable() const override { return !m_token; }
    std::optional<std::string> Id() const override { return ""; }
    std::string Token() const override { return m_token.value_or(""); }
    // The player's credentials. Reading them uses the code up, and logs out.
    backend::SocialAuth Auth() const override { return {Id(), std::exchange(m_token, std::nullopt).value_or("")}; }

    std::string LastReceivedToken() const override { return m_lastReceivedToken; }
    void ClearLastReceivedToken() override { m_lastReceivedToken.clear(); }

private:
    GamesServiceBindings& m_bindings;
    mutable std::optional<std::string> m_token;
    std::string m_lastReceivedToken;
};

}  // namespace analytics
