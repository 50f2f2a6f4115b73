/*
 * Keeps the partner's last status of the free entries and works out from it whether the offer is
 * shown and can be claimed. A refresh asks for the status, waits for the answer frame by frame,
 * notes the window's end and tells the listeners. Update, which has to be called regularly, starts
 * a new refresh when the offer comes into view or the window ends.
 */
#include "game/sweepstakes/shop/sweep_stake_amoe_data_manager.h"

#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/event/event_utils.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/promo_play_log.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace sweepstakes {

SweepStakeAmoeDataManager::SweepStakeAmoeDataManager(const SweepStakeShopSetup& setup,
                                                     const SweepStakeShopAvailabilityProvider& shopAvailability)
    : m_setup(setup), m_shopAvailability(shopAvailability), m_status([this] { return RequestStatus(); }) {}

engine::Task<promo_play::RecordAnswer<promo_play::AMOEState>> SweepStakeAmoeDataManager::RequestStatus() {
    Log(m_setup.logger, "Requesting AMOE shop offer status!");
    const auto answer = co_await m_setup.promotionalPlay.TryGetAMOEStatus();
    if (answer.value && answer.value->limit < 1) LogWarning(m_setup.logger, "The AMOE status has a limit of 0 AMOE purchases!");
    Log(m_setup.logger, "The request for the AMOE shop offer status returned with result {}!", engine::EnumName(answer.result));
    co_return answer;
}

SweepStakeAmoeDataManager::AmoeStatus SweepStakeAmoeDataManager::TryGetAmoeStatus() const {
    const AmoeStatus& status = m_status.TryGetLastKnown();
    // A window without a start time counts as no status at all, so the methods that build on this
    // one needn't check for it.
    return status && status->tumblingWindow.startedAt != engine::DateTime() ? status : std::nullopt;
}

void SweepStakeAmoeDataManager::Refresh() {
    if (m_shopAvailability.CanAskPartner()) RefreshAsync();
}

engine::Task<> SweepStakeAmoeDataManager::RefreshAsync() {
    Log(m_setup.logger, "Refreshing AMOE data!");
    m_status.Refresh();
    while (m_status.IsRefreshing()) co_await engine::NextFrame();
    Log(m_setup.logger, "Finished refreshing AMOE data!");

    const AmoeStatus status = TryGetAmoeStatus();
    m_window.SetEnd(status ? std::optional(status->tumblingWindow.endsAt) : std::nullopt);
    // Noting the value here keeps the next Update from taking this same change for news and asking
    // the partner again.
    if (status) m_previousAvailability = IsVisible();
    Announce(IsVisible(), status);
}

void SweepStakeAmoeDataManager::Announce(bool isVisible, const AmoeStatus& status) {
    SweepStakeAmoeInfoRefreshed.RaiseEach("SweepStakeAmoeInfoRefreshed", isVisible, isVisible && status && HasClaimsLeft(), status);
    NotificationRuleChanged.Raise();
}

bool SweepStakeAmoeDataManager::HasClaimsLeft() const {
    const AmoeStatus status = TryGetAmoeStatus();
    return status && AMOEUtils::Remaining(*status) > 0;
}

bool SweepStakeAmoeDataManager::IsVisible() const {
    if (!m_shopAvailability.IsPurchaseVisible()) return false;
    const auto cutOff = m_setup.eventProvider.CachedCompositeEvent().TryGetAmoeCutOffTime();
    // With no claims left, the offer stays only if the window ends strictly before the cut-off.
    // With a cut-off at 18:00, a window that ends at 12:00 keeps it visible, and one that ends at
    // 18:00 doesn't.
    return HasClaimsLeft() || (cutOff && m_window.End() && *m_window.End() < *cutOff);
}

bool SweepStakeAmoeDataManager::HasSeenAmoeReminderInCurrentWindow() const {
    const AmoeStatus status = TryGetAmoeStatus();
    const engine::DateTime seen = m_setup.accounts.Account().Facet<sweepstakes::SweepStakesAccountData>().AMOEReminderSeenTime();
    // A time in the future was noted by a clock that was ahead, and doesn't count.
    return status && seen >= status->tumblingWindow.startedAt && seen <= m_setup.timeProvider.UtcNow();
}

std::shared_ptr<const SweepStakeOfferBundle> SweepStakeAmoeDataManager::TryGetAmoeShopBundle() const {
    const AmoeStatus status = TryGetAmoeStatus();
    // The limit decides here, not what remains of it: with a limit of 3 and all 3 claimed there is
    // still an item, so its card can count down to the next window.
    if (!status || status->limit <= 0) return {};
    const auto item = std::make_shared<SweepStakeOfferBundle>();
    item->packID = SweepStakeOfferBundle::k_packID;
    item->payouts.Add({"SweepStakeCurrency", status->tokensGrantedPerRequest, false});
    return item;
}

void SweepStakeAmoeDataManager::ForgetPlayer() {
    m_status.Forget();
    // Ends a refresh that is still waiting, which would otherwise announce a status after the
    // player has been forgotten.
    EndTasks();
    m_window = {};
}

void SweepStakeAmoeDataManager::Update() {
    const bool isVisible = IsVisible();
    // The exchange stores the new value while comparing the old one, so each change is handled
    // once. An offer that appears is announced by the refresh when the answer is in; one that
    // vanishes is announced at once, with no request.
    if (isVisible != std::exchange(m_previousAvailability, isVisible)) {
        if (isVisible) {
            Refresh();
        } else {
            Announce(false, {});
        }
    }
    if (m_window.HasJustEnded(m_setup.timeProvider.UtcNow())) Refresh();
}

}  // namespace sweepstakes
