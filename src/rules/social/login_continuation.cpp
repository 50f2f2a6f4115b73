#include "rules/social/login_continuation.h"

#include <fmt/format.h>

#include "engine/app/preferences.h"
#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "services/backend/game_manager_service.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"
#include "services/settings/connectivity_service.h"

namespace social {

static constexpr const char* k_loginAttemptContextKey = "LoginAttemptContext";

void SocialLoginAttemptContext::SetContext(const SocialLoginAttempt& attempt) {
    m_preferences.Set(k_loginAttemptContextKey,
                      fmt::format("{}|{}|{}", engine::EnumName(attempt.identityProvider), attempt.isFullSignIn ? "True" : "False",
                                  engine::EnumName(attempt.signInContext)));
    m_preferences.Save();
}

std::optional<SocialLoginAttempt> SocialLoginAttemptContext::TryGetContext() const {
    const auto fields = engine::Split(m_preferences.GetText(k_loginAttemptContextKey), '|');
    if (fields.size() < 3) return std::nullopt;
    const auto provider = engine::ParseEnum<ZendryIdentityProvider>(fields[0]);
    const std::string flag = engine::ToLower(fields[1]);
    const auto context = engine::ParseEnum<SocialSignInContext>(fields[2]);
    if (!provider || (flag != "true" && flag != "false") || !context) return std::nullopt;
    return SocialLoginAttempt{*provider, flag == "true", *context};
}

void SocialLoginAttemptContext::ClearContext() {
    m_preferences.Delete(k_loginAttemptContextKey);
    m_preferences.Save();
}

bool LoginContinuationAvailabilityChecker::IsLoginContinuationPossible() const {
    return promo_play::ZendryAuthenticator::IsDeepLinkAnAuthenticationRedirect(m_input.DeepLink()) &&
           m_connectivityService.ConnectionStatus();
}

bool LoginContinuationAvailabilityChecker::IsLoginContinuationReady() const {
    return IsLoginContinuationPossible() && !m_gameManagerService.IsOffline() && m_tracker.IsAllDeferredServiceInitialisationComplete();
}

}  // namespace social
