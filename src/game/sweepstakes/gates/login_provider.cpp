#include "game/sweepstakes/gates/login_provider.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/sweepstakes/sweep_stake_settings.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/time/time_provider.h"
#include "rules/social/game_social_service.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace sweepstakes {

bool SweepStakesLoginProvider::LoggedIn() const { return m_settings.LoggedIn || m_socialService.IsSocialNetworkLinked(); }

bool SweepStakesLoginProvider::HasValidSignInToken() const {
    return m_settings.LoggedIn || TryGetAccessTokenExpirationTime(m_tokens.AccessToken()) > m_timeProvider.UtcNow();
}

std::optional<engine::DateTime> SweepStakesLoginProvider::TryGetAccessTokenExpirationTime(std::string_view token) {
    const std::optional<engine::Value> claims = promo_play::ZendryServiceUtilities::TryGetClaimsFromToken(token);
    if (!claims && std::ranges::count(token, '.') == 2)
        foundation::LogUtils::WarningLog("Failed to parse access token: its claims are no JSON");
    const engine::Value* const claim = claims ? claims->Find("exp") : nullptr;
    const std::optional<int> seconds =
        claim ? engine::ParseInt(claim->IsText() ? claim->AsText() : engine::WriteJson(*claim)) : std::nullopt;
    return seconds ? std::optional(engine::DateTime::FromUnixSeconds(*seconds)) : std::nullopt;
}

}  // namespace sweepstakes
