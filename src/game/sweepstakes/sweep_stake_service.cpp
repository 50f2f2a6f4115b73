/*
 * Joins the parts of the sweepstakes by turning signals from sign-in, location, account, terms and
 * partner into refreshes and stored state. The player's country picks the partner's event id in
 * OnEventChanged, and a new id clears the account's data on the former event in
 * OnEventIdentifierSet. The partner's answer to the event request then settles restriction, terms
 * and documents in OnEventRequestResult, which may in turn ask for a new location or new tokens.
 * The popup and medallion questions read the cached event and start no request. Update has to be
 * called regularly to drive the gates, the shop and the event.
 */
#include "game/sweepstakes/sweep_stake_service.h"

#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/compliance/game_geo_location_info_service.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/medallion/medallion_creator.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/social/game_social_service.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"

namespace sweepstakes {

// The medallion creator borrows the availability provider, so that one has to be built first. The
// order of the member declarations decides this, not the order of this list.
SweepStakeService::SweepStakeService(const Setup& setup)
    : m_setup(setup),
      m_themePainter(std::make_unique<sweepstakes::SweepStakeViewThemePainter>(setup.eventProvider)),
      m_medallionAvailability(std::make_unique<sweepstakes::SweepStakeMedallionAvailabilityProvider>(
          k_medallionIdentifier, setup.accounts, setup.timeProvider, setup.availability, setup.eventProvider)),
      m_medallionCreator(
          std::make_unique<SweepStakeEventMedallionCreator>(*m_medallionAvailability, setup.eventProvider, setup.promotionalPlay)) {
    setup.settings.SettingsRefreshed.Add(this, &SweepStakeService::OnSettingsRefreshed);
    setup.socialService.SocialSignInCompletedEvent.Add(this, &SweepStakeService::OnSignInCompleted);
    setup.socialService.TokensRefreshCompletedEvent.Add(this, &SweepStakeService::OnTokensRefreshed);
    setup.socialService.ReauthenticationCompletedEvent.Add(this, &SweepStakeService::OnReauthenticated);
    setup.geoInformation.GeoLocationInfoChangedEvent.Add(this, &SweepStakeService::OnGeoInformationChanged);
    setup.accounts.ActiveGameAccountChanged.Add(this, &SweepStakeService::OnActiveGameAccountChanged);
    // An account that is already active may have been announced before this listener was added, so
    // it is handled here by hand.
    if (setup.accounts.ActiveAccount()) OnActiveGameAccountChanged(setup.accounts.Account());
    setup.promotionalPlay.ZENDRYEventIdentifierSet.Add(this, &SweepStakeService::OnEventIdentifierSet);

    m_medallionAvailability->OnMedallionBecameAvailableEvent.Add(this, &SweepStakeService::OnMedallionBecameAvailable);
    setup.eventProvider.EventChanged.Add(this, &SweepStakeService::OnEventChanged);
    setup.eventProvider.OnPromoPlayEventRequestResult.Add(this, &SweepStakeService::OnEventRequestResult);
    setup.eventProvider.EventRefreshed.Add(this, &SweepStakeService::ProvideDocuments);
    setup.eventProvider.EventRefreshed.Add(this, &SweepStakeService::KeepEventTimes);
    setup.shopCoordinator.SweepStakeIAPDataManager().SweepStakeIAPInfoRefreshed.Add(this, &SweepStakeService::OnIAPInfoRefreshed);
    setup.geoRestriction.OnGeoRestrictionChanged.Add(this, &SweepStakeService::OnGeoRestrictionChanged);
    setup.terms.OnTermsApprovalChanged.Add(this, &SweepStakeService::OnTermsApprovalChanged);
    setup.promotionalPlay.PlayStarted.Add(this, &SweepStakeService::OnPlayStarted);
    setup.promotionalPlay.UncoveredScratchReward.Add(this, &SweepStakeService::OnRewardUncovered);
    setup.promotionalPlay.RewardRedeemed.Add(this, &SweepStakeService::OnRewardRedeemed);
}

// Defined here because deleting what the unique pointers hold needs the complete types, which this
// file has.
SweepStakeService::~SweepStakeService() = default;

// The visibility flag is ignored, so analytics hears of the restrictions even while no bundle is
// shown.
void SweepStakeService::OnIAPInfoRefreshed(bool, const PromotionalBundles&, const promo_play::RestrictionsResponse& restrictions) {
    m_setup.analyticsManager.OnIAPInfoRefreshed(restrictions);
}

void SweepStakeService::Update() {
    // Goes first, so that the shop's checks in the same frame see the availability as it is now.
    m_setup.availability.Update();
    m_setup.shopCoordinator.Update();
    m_setup.eventProvider.Update();
}

// Null while no account is active, which callers have to check before they read a flag.
engine::Maybe<SweepStakesAccountData> SweepStakeService::AccountData() const {
    const auto& account = m_setup.accounts.ActiveAccount();
    return account ? &account->Facet<sweepstakes::SweepStakesAccountData>() : nullptr;
}

bool SweepStakeService::CanShowIntroductionPopup() const {
    const SweepStakeCompositeEvent& event = m_setup.eventProvider.CachedCompositeEvent();
    const engine::DateTime now = m_setup.timeProvider.UtcNow();
    const auto start = event.TryGetStartTime(), cutOff = event.TryGetAmoeCutOffTime();
    // Both times must be known, and the moment of the start itself is still too early: with a
    // start at 10:00 and a cut-off at 17:00, neither 10:00 nor 17:00 passes. Login and terms
    // aren't asked for. Until the seen flag is set, the shop's IsPurchaseVisible stays false as
    // well.
    return event.IsEventValid() && m_setup.availability.Available() && start && *start < now && cutOff && now < *cutOff && AccountData() &&
           !AccountData()->EventSeenFlag();
}

bool SweepStakeService::CanShowEndOfEventPopup() const {
    // Waits for a running refresh to finish, as that may still bring other times for the event.
    if (!CanShowMedallion() || AccountData()->EventEndSeenFlag() || m_setup.eventProvider.IsRefreshActive()) return false;
    const auto event = m_setup.eventProvider.TryGetActiveCachedCompositeEvent();
    return event && event->TryGetAmoeCutOffTime().value() < m_setup.timeProvider.UtcNow();
}

bool SweepStakeService::IsClosedForPlayer() const {
    const SweepStakeCompositeEvent& event = m_setup.eventProvider.CachedCompositeEvent();
    const engine::DateTime now = m_setup.timeProvider.UtcNow();
    const auto start = event.TryGetStartTime(), cutOff = event.TryGetAmoeCutOffTime(), end = event.TryGetEndTime();
    // A time that isn't known closes nothing. With a start on Monday, a cut-off on Friday and an
    // end on Sunday, Saturday is closed to a player who hasn't taken part and open to one who has.
    // After the end it is closed to both.
    return (start && now < *start) || (cutOff && now >= *cutOff && !m_setup.terms.HasTakenPart()) || (end && now > *end);
}

bool SweepStakeService::CanShowMedallion() const { return m_medallionAvailability->CanShowMedallion(); }

hud::IMedallionFactory& SweepStakeService::MedallionFactory() { return *m_medallionCreator; }

bool SweepStakeService::DoesGeoLocationNeedCanadianMathQuestion(const std::string& countryCode) const {
    // The bundled settings can only add countries; Canada needs the question even when their list
    // is empty.
    return m_setup.settings.BundledSettings().AdditionalCanadianMathQuestionCountryCodes.Contains(countryCode) ||
           countryCode == compliance::CountryCodes::k_canada;
}

bool SweepStakeService::NeedsCanadianMathQuestion() const {
    const auto& place = m_setup.geoInformation.Info();
    // While the place is unknown, this switch alone decides.
    return (place && DoesGeoLocationNeedCanadianMathQuestion(place->country)) ||
           m_setup.settings.Settings().ForceEnableCanadianMathQuestion;
}

void SweepStakeService::CacheResourcesOfCurrentEvent() {
    if (const auto event = m_setup.eventProvider.TryGetActiveCachedCompositeEvent()) event->TryInitiateResourceCachingProcess();
}

void SweepStakeService::OnSignInCompleted(const std::string& status, const std::string&, const std::string& linkType, bool, bool) {
    // Any status other than the failing one goes on as a completed sign-in.
    if (status == social::GameSocialService::k_failStatus) return;
    Log(Logger(), "Game Social Service Social Sign In Completed so we will refresh promo play statuses.");
    if (const auto& account = m_setup.accounts.ActiveAccount()) account->SocialLoginTracker().SetLoginType(linkType);
    RefreshStatuses();
}

// Also closes the loop that OnEventRequestResult opens when the access token is missing: new
// tokens lead to a new event request. A failed token refresh stops here, so it doesn't start
// another round.
void SweepStakeService::OnTokensRefreshed(bool success) {
    if (!success) return;
    Log(Logger(), "Game Social Service Tokens have been Refreshed so we will refresh promo play statuses.");
    RefreshStatuses();
}

// Refreshes the sweepstakes when the player has signed in anew. If he did so with somebody else's partner account, nothing happens:
// that one's tickets and terms are none of his.
void SweepStakeService::OnReauthenticated(bool success) {
    const auto account = m_setup.accounts.ActiveAccount();
    const std::string own = account ? account->PlayerProfile().GetZendryID() : "";
    // An account without a partner id of its own accepts any sign-in. With the own id "A", a token
    // store that holds "B" ends here, while "A" goes on to the refresh.
    if (!success || (!own.empty() && own != m_setup.socialService.ZendryTokenStore().TryGetAccountId())) return;
    Log(Logger(), "The Game Social Service Reauthenticated so we will refresh promo play statuses.");
    RefreshStatuses();
}

void SweepStakeService::RefreshStatuses() {
    m_setup.eventProvider.RefreshAfterChange();
    m_setup.shopCoordinator.Refresh();
}

void SweepStakeService::AskForWhatIsMissing() {
    const auto& place = m_setup.geoInformation.Info();
    const SweepStakeCompositeEvent& event = m_setup.eventProvider.CachedCompositeEvent();
    // Without a live event there is nothing to judge the place by, so it counts as held here.
    // Otherwise a missing event would cause a new location request each time.
    const bool isHeldHere = !event.TryGetGMCEvent() || event.IsEventValid();
    // Finds out anew where the player is: he may have left a place where he can't take part.
    if (place && (place->type != promo_play::GeoLocationStatus::Allowed || !isHeldHere)) m_setup.geoInformation.Refresh();
    // With a valid, fresh event in an allowed place, at most the shop's offers can be missing, and
    // those are asked for only if unknown. In every other case both the event and the shop are
    // asked anew.
    if (event.IsEventValid() && !m_setup.eventProvider.IsOutdated() && m_setup.geoRestriction.Allowed()) {
        m_setup.shopCoordinator.RefreshIfUnknown();
    } else {
        RefreshStatuses();
    }
}

void SweepStakeService::OnGeoRestrictionChanged() {
    Log(Logger(), "The Geo Restrictions have Changed so we will refresh the promo play availability.");
    m_setup.availability.Refresh();
}

void SweepStakeService::OnTermsApprovalChanged() {
    Log(Logger(), "The terms approval has Changed so we will tell the promo play composite event to refresh.");
    // The shop isn't refreshed from here, as its coordinator listens to the same signal and does
    // so itself.
    m_setup.eventProvider.RefreshAfterChange();
}

// Picks the partner's event for the player's country.
void SweepStakeService::OnEventChanged(SweepStakeCompositeEvent& event) {
    m_setup.analyticsManager.SetCompositeEvent(event);
    const auto liveEvent = event.TryGetGMCEvent();
    const auto& place = m_setup.geoInformation.Info();
    // With an unknown country the current id stays as it is, since no choice can be made yet.
    if (!liveEvent || !place || place->country.empty()) return;
    const auto& payload = liveEvent->TryGetGMCEventCustomPayload();
    if (!payload || !payload->ZENDRYEventIDMap) return;

    const std::string* const mapped = payload->ZENDRYEventIDMap->Find(place->country);
    // A country that the map lacks gets the identifier for no event and doesn't keep the former
    // one. If the map holds only "CA", a player who moves from there to "FR" loses the Canadian
    // event.
    const std::string id = mapped ? *mapped : GamePromotionalPlayService::k_noneZENDRYEventIdentifier;
    // Has to be read before the new id is set, or the comparison below would always find them
    // equal.
    const std::optional<std::string> former = m_setup.promotionalPlay.CurrentZENDRYEventIdentifier();
    m_setup.promotionalPlay.SetZENDRYEventIdentifier(id);
    // Ends the circle: the refresh below may change the event and so lead back here, but then the
    // id is the same. Going from "X" to "Y" refreshes once, and the next pass finds "Y" on both
    // sides. No former id at all counts as a change.
    if (former == id) return;
    Log(Logger(), "The ZENDRY Event Identifier has been changed so we will refresh the composite event.");
    m_setup.eventProvider.ForgetPartnerEvent();  // there may be no event in the new country
    m_setup.eventProvider.RefreshEvent();
}

// Clears what the account knows of the last event when the player has another one. The empty id with which every run of the game
// begins says nothing about his event.
void SweepStakeService::OnEventIdentifierSet(const std::string& id) {
    const auto data = AccountData();
    // Say the account holds "A". The empty id before initialisation leaves its data alone, and "A"
    // arriving later changes nothing, but "B" clears it. Once the service is initialised, an empty
    // id clears it too.
    if (!data || data->ZENDRYEventId() == id || (id.empty() && !m_setup.promotionalPlay.Initialised())) return;
    Log(Logger(), "The cached ZENDRY Event Identifier has been changed to {} so we will clear all promo play related account data.", id);
    data->Clear();
    // Stored after the clearing, so that the new id isn't wiped along with the old data.
    data->SetZENDRYEventID(id);
}

void SweepStakeService::OnEventRequestResult(const sweepstakes::SweepStakesEventProvider::RequestOutcome& request) {
    using enum promo_play::RequestResult;
    m_setup.geoRestriction.UpdateFromRequestResult(request.mainResult, "MainRequest");
    m_setup.geoRestriction.UpdateFromRequestResult(request.unauthenticatedResult, "UnauthorisedRequest");
    // Finds out anew where the player is: he may be in another country by now, which has an event of its own.
    if (request.mainResult == FailedGeoBlocked || request.unauthenticatedResult == FailedGeoBlocked) m_setup.geoInformation.Refresh();
    // The partner gives an authorised answer only to a player whose terms he holds as approved, so
    // the local state follows him.
    if (request.outcome == PromoPlayEventRequestResultEnum::SuccessAuthorised) m_setup.terms.ApproveTerms({});
    // An answer without authorisation brings documents too, so a player who hasn't approved yet
    // can be shown them.
    if (request.outcome != PromoPlayEventRequestResultEnum::Failure) ProvideDocuments(m_setup.eventProvider.CachedCompositeEvent());

    // The event isn't asked for again here; that happens in OnTokensRefreshed, once the tokens
    // have come.
    if (request.mainResult == FailedNoAccessToken) m_setup.socialService.RefreshTokens();
    if (request.mainResult != FailedTermsAndConditions) return;
    if (const auto refusal = m_setup.promotionalPlay.BrisaPromotionalPlayService().TryGetCachedTermsAndConditionsResponse()) {
        m_setup.terms.DisapproveTerms("RequestResult.FailedTermsAndConditions");
        // The list comes from the refusal itself, as this request brought no event to take it
        // from. A refusal that names no documents sets an empty list.
        m_setup.terms.SetDocumentsList(refusal->documents.value_or(engine::List<promo_play::DocumentInfo>()));
    } else {
        LogWarning(Logger(), "Event request failed because of unapproved terms and conditions but no cached response available");
    }
}

void SweepStakeService::ProvideDocuments(SweepStakeCompositeEvent& event) {
    // Without the partner's info the list set earlier stays.
    if (const auto& info = event.TryGetPromoPlayInfo()) m_setup.terms.SetDocumentsList(info->RequiredDocuments);
}

void SweepStakeService::KeepEventTimes(SweepStakeCompositeEvent& event) {
    const auto data = AccountData();
    // The times are saved only under the id they belong to. If the account still holds "A" while
    // "B" is current, writing them would give A's record the times of B.
    if (!data || m_setup.promotionalPlay.CurrentZENDRYEventIdentifier() != data->ZENDRYEventId()) return;
    const auto& info = event.TryGetPromoPlayInfo();
    // Missing info alone may just mean that the partner hasn't answered, so the saved times stay.
    // Only a rejected id replaces them with default ones.
    if (info || m_setup.promotionalPlay.IsCurrentEventIDRejected())
        data->SetEventTimes(info ? *info : promo_play::PromotionalPlayBaseInfo());
}

void SweepStakeService::OnActiveGameAccountChanged(account::GameAccount& account) {
    SweepStakesAccountData& data = account.Facet<sweepstakes::SweepStakesAccountData>();
    // The count is per UTC day: a reminder seen at 23:50 is forgotten for an account that becomes
    // active at 00:10. A count that is already 0 isn't written again.
    if (data.FeatureReminderSeenTime().Date() != m_setup.timeProvider.UtcNow().Date() && data.FeatureReminderOccurrenceCount() != 0) {
        data.SetFeatureReminderOccurrenceCount(0);
    }
    // Removed before it is added, so that an account that becomes active a second time doesn't
    // call the listener twice for one change.
    account.Bools().ValueChangedEvent.Remove(this, &SweepStakeService::OnAccountFlagWritten);
    account.Bools().ValueChangedEvent.Add(this, &SweepStakeService::OnAccountFlagWritten);
    if (m_setup.eventProvider.TryGetActiveCachedCompositeEvent()) {
        // The new account may hold data from another event than the one that runs, so the current
        // id is put through the same check as a newly set one.
        OnEventIdentifierSet(m_setup.promotionalPlay.CurrentZENDRYEventIdentifier().value_or(""));
    }
}

void SweepStakeService::OnAccountFlagWritten(const std::string& key, const bool&) {
    // Other flags are passed over, as a refresh for each written flag would be wasted. The text
    // has to match the key under which the flag is saved.
    if (key == "SSSeen") m_setup.availability.Refresh();
}

}  // namespace sweepstakes
