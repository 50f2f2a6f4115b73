#include "game/social/social_connect.h"

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/attribution_signals.h"
#include "rules/analytics/signals/sign_in_signals.h"

namespace social {

engine::Task<> SocialConnection::Run() {
    GameSocialService& social = *m_services.gameSocialService;
    try {
        if (m_isContinuation) social.PrepareForLoginContinuationFromRedirect(m_attempt.isFullSignIn);
        social.SocialLoginAttemptContext().SetContext(m_attempt);
        OnSocialLinkResult(co_await (m_attempt.isFullSignIn ? PerformFullSignIn() : RenewSignIn()));
    } catch (const std::exception& error) {
        foundation::LogUtils::WarningLog(std::string("The sign-in broke off: ") + error.what());
        OnSocialLinkResult({SocialLinkResultEnum::UnknownError});
    }
}

engine::Task<SocialLinkResult> SocialConnection::PerformFullSignIn() {
    m_services.signalProvider->Fire(analytics::SocialSignInStartedSignal());
    return m_services.gameSocialService->SignIn(backend::SocialNetwork::Zendry, m_attempt.identityProvider, m_isContinuation);
}

// Renews the sign-in. If the answer to the link got lost, the game doesn't know whose account it is linked to.
engine::Task<SocialLinkResult> SocialConnection::RenewSignIn() {
    const bool isAccountKnown = !m_services.accountService->Account().PlayerProfile().GetZendryID().empty();
    return m_services.gameSocialService->Reauthenticate(m_attempt.identityProvider, isAccountKnown);
}

void SocialConnection::OnSocialLinkResult(const SocialLinkResult& result) {
    m_socialLinkResult = result;
    if (result.Conflicted()) {
        m_result = ResultEnum::Conflict;
    } else if (result.ResultEnum != SocialLinkResultEnum::Success) {
        if (!m_isCancelled) Fail(engine::EnumName(result.ResultEnum));
    } else if (!TryBindPartnerAccount()) {
        Fail("");
    } else {
        m_services.signalProvider->Fire(analytics::CompleteRegistrationSignal());
        m_result = ResultEnum::Succeeded;
    }
}

// Binds the game to the partner account that is signed in; false if it is bound to another one. A game stays with the first partner
// account that it was signed in with.
bool SocialConnection::TryBindPartnerAccount() {
    const auto signedIn = m_services.gameSocialService->ZendryTokenStore().TryGetAccountId();
    if (!signedIn) return true;
    account::GameAccount& account = m_services.accountService->Account();
    if (const std::string bound = account.PlayerProfile().GetZendryID(); !bound.empty()) return bound == *signedIn;
    account.PlayerProfile().SetZendryId(*signedIn);
    account.SaveEverywhere();
    return true;
}

void SocialConnection::Fail(std::string error) {
    m_socialLinkErrorString = std::move(error);
    m_result = ResultEnum::Failed;
    m_services.gameSocialService->ClearAuthTokens();
}

}  // namespace social
