/*
 * Works out from the cached event, the player's gates and the clock whether tickets can be had,
 * and whether the partner can be asked. No answer is kept, so each one holds just for the moment
 * of the call.
 */
#include "game/sweepstakes/shop/sweep_stake_shop_availability.h"

#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/gates/login_provider.h"
#include "game/sweepstakes/gates/terms_controller.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace sweepstakes {

bool SweepStakeShopAvailabilityProvider::IsPurchaseVisible() const {
    // The event is looked at first, as this is asked in every frame, and most of the time no event runs.
    const auto event = m_setup.eventProvider.TryGetActiveCachedCompositeEvent();
    if (!event || !m_setup.availability.Available() || !m_setup.login.LoggedIn() || !m_setup.terms.Approved()) return false;
    const auto account = m_setup.accounts.ActiveAccount();
    if (!account || !account->Facet<sweepstakes::SweepStakesAccountData>().EventSeenFlag()) return false;

    const engine::DateTime now = m_setup.timeProvider.UtcNow();
    // The start counts as inside and both ends as outside. With a start at 10:00, a cut-off at
    // 17:00 and grace from 18:00, 10:00 passes and 17:00 doesn't; without a cut-off, 17:30 would
    // pass.
    if (const auto cutOff = event->TryGetAmoeCutOffTime(); cutOff && now >= *cutOff) return false;
    const auto& info = event->TryGetPromoPlayInfo();
    return info && now >= info->StartTime && now < info->GraceStartTime;
}

// Looser than IsPurchaseVisible, as neither terms nor event count.
bool SweepStakeShopAvailabilityProvider::CanAskPartner() const { return m_setup.availability.Available() && m_setup.login.LoggedIn(); }

}  // namespace sweepstakes
