#include "game/sweepstakes/screens/main_screen.h"

#include "engine/app/engine.h"
#include "engine/base/undo.h"
#include "engine/ui/widget_events.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/sweepstakes/event/event_utils.h"
#include "game/sweepstakes/picker/card_picker_state.h"
#include "game/sweepstakes/popups/introduction_popups.h"
#include "game/sweepstakes/popups/reminder_popups.h"
#include "game/sweepstakes/popups/terms_popup.h"
#include "game/sweepstakes/popups/ticket_popups.h"
#include "game/sweepstakes/prizes/prizes_screen.h"
#include "game/sweepstakes/redemption/end_point_failure.h"
#include "game/sweepstakes/screens/main_screen_view.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/world_ui/menus/account/sign_in_popups.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/analytics/signals/match_game_signals.h"
#include "rules/social/game_social_service.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace sweepstakes {

FSSweepStakesMainScreen::FSSweepStakesMainScreen(ISweepStakeServicesPackage& services, std::string launchContext,
                                                 bool blockOutOfTicketsPopup)
    : Screen(services), m_launchContext(std::move(launchContext)), m_hasSeenOutOfTicketsPopup(blockOutOfTicketsPopup) {}

void FSSweepStakesMainScreen::OnViewProvided() {
    View()->SetLaunchContext(m_launchContext);
    View()->SkipPresentationCeremony = SkipPresentationCeremony;
    FSSweepStakesBase::OnViewProvided();
}

void FSSweepStakesMainScreen::OnSocialLinkSuccessPopupDismissed(bool) {
    m_termsShown = false;  // the terms are due again, as they couldn't be approved without the sign-in
    RequestEventCardState();
}

void FSSweepStakesMainScreen::Hide() { View()->HideImmediately(); }

void FSSweepStakesMainScreen::HideSharedUI() { View()->HideSharedUI(); }

void FSSweepStakesMainScreen::StateEntry_Attaching() {
    Sweepstakes().PromotionalPlayService().OnTryScratchResultEvent.Add(this, &FSSweepStakesMainScreen::OnScratched);
    SetCardInProgress(false);
    RequestEventCardState();
    CheckForAuthentication();
    FSSweepStakesBase::StateEntry_Attaching();
}

void FSSweepStakesMainScreen::StateEntry_Detaching() {
    GamePromotionalPlayService& partner = Sweepstakes().PromotionalPlayService();
    partner.OnTryScratchResultEvent.Remove(this, &FSSweepStakesMainScreen::OnScratched);
    partner.PromoPlayEndPointMonitor().RemoveInteraction(std::exchange(m_checkEventCardStateInteraction, nullptr));
    partner.PromoPlayEndPointMonitor().RemoveInteraction(std::exchange(m_tryPlayEndPointInteraction, nullptr));
    FSSweepStakesBase::StateEntry_Detaching();
}

void FSSweepStakesMainScreen::StateEntry_Foregrounding() {
    SetCardInProgress(m_isCardInProgress);
    if (!m_hasPartnerToldOfCard) RequestEventCardState();
    CheckForAuthentication();
    FSSweepStakesBase::StateEntry_Foregrounding();
}

void FSSweepStakesMainScreen::StateEntry_Active() {
    if (const auto event = Sweepstakes().SweepStakesEventProvider().TryGetActiveCachedCompositeEvent()) event->RefreshObservables();
    if (IsShortOfTickets()) {
        Sweepstakes().SweepStakeShopItemCoordinator().SweepStakeIAPDataManager().Refresh();
        // asks again after a failure: without an answer the player isn't offered any tickets
        Sweepstakes().SweepStakeShopItemCoordinator().RefreshIfUnknown();
    }
    m_pendingFlowState = nullptr;
    m_services.signalProvider->Fire(analytics::GameReadySignal{analytics::GameplayType::PromotionalPlay});
    ReportInteraction(analytics::EventInteractionContext::EventMainPopup);
    FSSweepStakesBase::StateEntry_Active();
}

void FSSweepStakesMainScreen::StateUpdate_Active() {
    if (EnforceGates()) return;
    if (const auto next = std::exchange(m_pendingFlowState, nullptr)) {
        Stack()->Push(*next);
    } else if (const auto failure = std::exchange(m_launchEndPointFailResponse, std::nullopt)) {
        PushPopup(EndPointFailureFlowStateFactory::Create(m_services, *failure));
    } else {
        QueueDueMessages();
        FSSweepStakesBase::StateUpdate_Active();
    }
}

bool FSSweepStakesMainScreen::EnforceGates() {
    if (std::exchange(m_tokenRefreshPending, false)) {
        Sweepstakes().CacheResourcesOfCurrentEvent();
        m_hasSeenTokenRefreshRequiredPopup = true;
        PushPopup(NewState<world_ui::FSTokenExpiredPopup>(*this, social::SocialSignInContext::PromoPlay));
        return true;
    }
    const bool lacksTerms = !TermsAccepted() && Sweepstakes().SweepStakeLoginProvider().LoggedIn() && m_activeTokenRefreshes == 0;
    if (lacksTerms && !m_termsShown) {
        TransitionToTermsPopup();
        return true;
    }
    if (!lacksTerms && !ShouldClose()) return false;
    Stack()->Pop();
    return true;
}

bool FSSweepStakesMainScreen::TermsAccepted() const { return Sweepstakes().SweepStakeTermsController().Approved(); }

bool FSSweepStakesMainScreen::ShouldClose() const {
    if (IsEventOver()) return true;
    const auto cutOff = Sweepstakes().SweepStakesEventProvider().CachedCompositeEvent().TryGetAmoeCutOffTime();
    return !cutOff || (IsOver(cutOff) && !Sweepstakes().SweepStakeTermsController().HasTakenPart());
}

// Sends the messages that are due. Only the first takes effect in a frame; the others are due again when its popup has gone.
void FSSweepStakesMainScreen::QueueDueMessages() {
    // A message that the screen above has left comes alone. Otherwise a failed scratch would go untold behind the offer to
    // continue.
    if (m_pendingMessageFromChildState) {
        ClearMessages();
        ReceiveMessage(std::exchange(m_pendingMessageFromChildState, nullptr));
        return;
    }
    if (m_wasRefusedForTickets && (IsShortOfTickets() || !Sweepstakes().SweepStakesEventProvider().MayTellSoon())) TellOfMissingTickets();
    if (IsCardExpected()) return;
    if (Sweepstakes().CanShowEndOfEventPopup()) Queue(k_endedMessage);
    if (!AccountData().InfoSeenFlag()) Queue(k_infoMessage);
    if (std::exchange(m_continueGamePopupPending, false)) Queue(k_continueGamePopupMessage);
    if (IsOutOfTicketsPopupDue()) Queue(k_outOfTicketsPopupRequestMessage);
}

bool FSSweepStakesMainScreen::IsShortOfTickets() const {
    const auto event = Sweepstakes().SweepStakesEventProvider().TryGetActiveCachedCompositeEvent();
    const auto playersEvent = event ? event->TryGetPromoPlayEvent() : nullptr;
    return playersEvent && playersEvent->EntryTokenBalance < playersEvent->EntryTokenCost;
}

// Whether the player can be offered tickets, be it free ones or some for money.
bool FSSweepStakesMainScreen::HasTicketsToOffer() const {
    SweepStakeShopCoordinator& shop = Sweepstakes().SweepStakeShopItemCoordinator();
    return shop.SweepStakeAMOEDataManager().IsVisible() || shop.SweepStakeIAPDataManager().IsVisible();
}

// Whether to offer tickets. Not before it is known that no card is open, nor while a newer balance is on its way.
bool FSSweepStakesMainScreen::IsOutOfTicketsPopupDue() const {
    if (m_hasSeenOutOfTicketsPopup || m_isCardInProgress || Sweepstakes().SweepStakesEventProvider().IsRefreshActive()) return false;
    return m_hasPartnerToldOfCard && IsShortOfTickets() && HasTicketsToOffer();
}

FSSweepStakesBase::ProcessResult FSSweepStakesMainScreen::ProcessMessage(const IFlowMessage& message) {
    // while the partner deals a card, the player can do nothing but leave
    if (IsCardExpected()) return FSSweepStakesBase::ProcessMessage(message);
    const std::string text = message.AsString();
    if (text == k_launchPickerMessage) {
        if (m_activeTokenRefreshes > 0) return ProcessResult::OK_Ignored;
        LaunchPicker();
    } else if (text == k_outOfTicketsPopupRequestMessage) {
        OfferTickets();
    } else if (text == k_launchPrizesMessage) {
        View()->SetBackgroundAnimations("In", "Out");
        Stack()->Push(NewState<FSSweepStakesPrizesScreen>(*this, m_launchContext));
    } else if (text == k_infoMessage) {
        PushPopup(NewState<FSSweepStakesInfoPopup>());
    } else if (text == k_endedMessage) {
        const auto popup = FSSweepStakesEventEndedPopupFactory::TryCreate(m_services, *this);
        if (!popup) return ProcessResult::OK_Ignored;
        PushPopup(*popup);
    } else if (text == k_continueGamePopupMessage) {
        m_continueGamePopupSeen = true;
        PushPopup(NewState<FSSweepStakesContinueGamePopup>(*this));
    } else if (const auto* const failure = dynamic_cast<const FISweepStakeEndPointFailMessage*>(&message)) {
        PushPopup(EndPointFailureFlowStateFactory::Create(m_services, failure->RequestResult));
    } else {
        return FSSweepStakesBase::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSSweepStakesMainScreen::PushPopup(FlowState& popup) {
    View()->SetBackgroundAnimations();
    Stack()->Push(popup);
}

void FSSweepStakesMainScreen::TransitionToTermsPopup() {
    m_termsShown = true;
    PushPopup(NewState<FSSweepStakeTermsPopup>());
}

void FSSweepStakesMainScreen::LaunchPicker() {
    if (!Sweepstakes().SweepStakeLoginProvider().LoggedIn()) {
        Sweepstakes().CacheResourcesOfCurrentEvent();
        PushPopup(NewState<world_ui::FSSocialSignInButtonsPopup>(*this, social::SocialSignInContext::PromoPlay));
        m_services.stage->GetEngine().GetWidgetEvents().Select(nullptr);
    } else if (!TermsAccepted()) {
        TransitionToTermsPopup();
    } else if (!IsOnline()) {
        PushPopup(NewState<presentation::FSNoInternetConnectionPopup>());
    } else {
        GamePromotionalPlayService& partner = Sweepstakes().PromotionalPlayService();
        // "Continue" never costs a ticket: the open card may have been finished on another device.
        m_tryPlayEndPointInteraction = partner.PromoPlayEndPointMonitor().AddInteraction(
            [&partner, goesOn = m_isCardInProgress] { return goesOn ? partner.TryGetEventCardState() : partner.TryStartPlay(); });
        m_tryPlayEndPointInteraction->WhenSuccess(this, &FSSweepStakesMainScreen::OnCardPickerLaunchSuccess)
            .WhenFailure(this, &FSSweepStakesMainScreen::OnCardPickerLaunchFail);
    }
}

void FSSweepStakesMainScreen::OnCardPickerLaunchSuccess(RequestResult result, const Card& card) {
    if (!card) {
        OnCardPickerLaunchFail(result);
        return;
    }
    m_tryPlayEndPointInteraction = nullptr;
    // Drops the question whether a card is open: its late answer would be older than this one.
    Sweepstakes().PromotionalPlayService().PromoPlayEndPointMonitor().RemoveInteraction(
        std::exchange(m_checkEventCardStateInteraction, nullptr));
    m_hasPartnerToldOfCard = true;
    m_isCardInProgress = true;  // the play button learns of it only when this screen is back: until then it can be seen leaving

    const auto animations = EventCardStateUtils::GetMainScreenToMiniGameAnimations(*card);
    View()->SetBackgroundAnimations(animations.in, animations.out);
    View()->OnEnteringCardPicker();
    m_hasSeenOutOfTicketsPopup = false;
    m_pendingFlowState = NewState<FSSweepStakesCardPicker>(*card);
}

void FSSweepStakesMainScreen::OnCardPickerLaunchFail(RequestResult result) {
    m_tryPlayEndPointInteraction = nullptr;
    // A card may have been dealt, and only the answer was lost; or the tickets were spent elsewhere.
    Sweepstakes().SweepStakesEventProvider().RefreshAfterChange();
    m_hasPartnerToldOfCard = result == RequestResult::FailedNoGameInProgress || result == RequestResult::FailedInsufficientBalance;
    if (result == RequestResult::FailedUnauthorised || result == RequestResult::FailedNoAccessToken) {
        View()->SetBackgroundAnimations();
        m_tokenRefreshPending = false;  // one popup is enough, even if the question whether a card is open was refused, too
        m_hasSeenTokenRefreshRequiredPopup = true;
        m_pendingFlowState = NewState<world_ui::FSTokenExpiredPopup>(*this, social::SocialSignInContext::PromoPlay);
    } else if (result == RequestResult::FailedNoGameInProgress) {
        SetCardInProgress(false);
    } else if (result == RequestResult::FailedInsufficientBalance) {
        m_wasRefusedForTickets = true;
    } else {
        m_launchEndPointFailResponse = result;
    }
}

// Tells the player that he lacks tickets, after the partner has refused a card for that reason: he may have spent them elsewhere. A
// player who still has enough was refused by a gateway, and is offered none.
void FSSweepStakesMainScreen::TellOfMissingTickets() {
    m_wasRefusedForTickets = false;
    m_hasSeenOutOfTicketsPopup = false;  // makes the offer of tickets due
    if (!IsShortOfTickets()) {
        m_launchEndPointFailResponse = RequestResult::FailedInsufficientBalance;
    } else if (!HasTicketsToOffer()) {
        View()->PlayButtonInsufficientBalanceAnimation();
    }
}

void FSSweepStakesMainScreen::OfferTickets() {
    m_hasSeenOutOfTicketsPopup = true;
    if (FSIAPOfferPopup::TryFindOffer(m_services)) {
        PushPopup(NewState<FSIAPOfferPopup>());
    } else if (!Sweepstakes().SweepStakeShopItemCoordinator().SweepStakeAMOEDataManager().IsVisible()) {
        View()->PlayButtonInsufficientBalanceAnimation();  // there is no bundle with a price to offer, and no free entry
    } else {
        View()->LeaveStanding();
        Stack()->Swap(NewState<FSFreeTicketsConfirmPopup>(*this));
    }
}

void FSSweepStakesMainScreen::RequestEventCardState() {
    GamePromotionalPlayService& partner = Sweepstakes().PromotionalPlayService();
    partner.PromoPlayEndPointMonitor().RemoveInteraction(m_checkEventCardStateInteraction);
    m_checkEventCardStateInteraction =
        partner.PromoPlayEndPointMonitor().AddInteraction([&partner] { return partner.TryGetEventCardState(); });
    m_checkEventCardStateInteraction->WhenSuccess(this, &FSSweepStakesMainScreen::OnEventCardStateCheckSuccess)
        .WhenFailure(this, &FSSweepStakesMainScreen::OnEventCardStateCheckFailed);
}

void FSSweepStakesMainScreen::OnEventCardStateCheckSuccess(RequestResult, const Card& card) {
    m_checkEventCardStateInteraction = nullptr;
    m_hasPartnerToldOfCard = true;
    SetCardInProgress(card.has_value());
}

// Renews the sign-in when the partner has refused it: he may have ended it before its time.
void FSSweepStakesMainScreen::OnEventCardStateCheckFailed(RequestResult result) {
    m_checkEventCardStateInteraction = nullptr;
    m_hasPartnerToldOfCard = result == RequestResult::FailedNoGameInProgress;
    if (result == RequestResult::FailedUnauthorised) RenewSignIn();
}

void FSSweepStakesMainScreen::OnScratched(RequestResult result, const std::optional<promo_play::ScratchResult>& scratch) {
    using enum promo_play::ScratchResultType;
    if (result == RequestResult::Success && scratch && (scratch->Result == Reward || scratch->Result == NoReward)) SetCardInProgress(false);
}

void FSSweepStakesMainScreen::SetCardInProgress(bool isInProgress) {
    m_isCardInProgress = isInProgress;
    const auto lastChance = Sweepstakes().SweepStakesEventProvider().CachedCompositeEvent().TryGetLastChanceTime();
    m_continueGamePopupPending = isInProgress && !m_continueGamePopupSeen && lastChance > Now();
    View()->SetCardInProgress(isInProgress);
}

engine::Task<> FSSweepStakesMainScreen::CheckForAuthentication() {
    const SweepStakesLoginProvider& login = Sweepstakes().SweepStakeLoginProvider();
    if (m_hasSeenTokenRefreshRequiredPopup || !login.LoggedIn() || login.HasValidSignInToken()) co_return;
    if (co_await RenewSignIn()) RequestEventCardState();  // asks for the open card again: the first request had no valid sign-in
}

engine::Task<bool> FSSweepStakesMainScreen::RenewSignIn() {
    ++m_activeTokenRefreshes;
    const engine::Undo done([this] { --m_activeTokenRefreshes; });
    const promo_play::TokenRenewal renewal = co_await m_services.gameSocialService->RefreshTokens();
    if (renewal == promo_play::TokenRenewal::Refused && !m_hasSeenTokenRefreshRequiredPopup) m_tokenRefreshPending = true;
    co_return renewal == promo_play::TokenRenewal::Renewed;
}

}  // namespace sweepstakes
