/*
 * Signs the player in at the games service, then asks it for the code that Auth later hands over.
 */
#include "services/analytics/achievements/games_service_social_logger.h"

namespace analytics {

engine::Task<backend::LoginResult> GamesServiceSocialLogger::Login() {
    using enum backend::LoginResult;
    if (IsLoggedIn()) co_return Success;
    const SignInState state = co_await m_bindings.Authenticate();
    if (state != SignInState::Success) co_return state == SignInState::Canceled ? Cancelled : UnknownError;

    m_lastReceivedToken = (co_await m_bindings.RequestServerSideAccess(/*forceRefreshToken*/ false)).value_or("");
    if (m_lastReceivedToken.empty()) co_return UnknownError;
    // Auth and Logout empty only m_token; the other copy stays for LastReceivedToken.
    m_token = m_lastReceivedToken;
    co_return Success;
}

}  // namespace analytics
