#pragma once

#include "game/sweepstakes/end_point_monitor.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "game/sweepstakes/screens/sweep_stakes_messages.h"
#include "game/world_ui/menus/account/social_link_success_listener.h"
#include "kit/framework/scenes/shared_states.h"
#include "services/promo_play/event_card.h"

namespace sweepstakes {

class FVSweepStakesMainScreen;

// The hub of the sweepstakes. It lets only a player start a card who has signed in, approved the terms and is online; it opens the
// popups that are due, one a frame; and it leaves when the event is over for this player. Answers of the partner only leave a note
// here, on which the next active frame acts.
class FSSweepStakesMainScreen : public framework::Screen<FSSweepStakesBase, class FMSweepStakesMainScreen, FVSweepStakesMainScreen>,
                                public IBackgroundedStateMessageReceiver,
                                public world_ui::ISocialLinkSuccessListener,
                                public framework::IFlowStateHideRequestListener {
public:
    static constexpr const char* k_launchPickerMessage = "LaunchPicker";
    static constexpr const char* k_launchPrizesMessage = "LaunchPrizes";
    static constexpr const char* k_infoMessage = "Info";
    static constexpr const char* k_continueGamePopupMessage = "ContinueGamePopup";
    static constexpr const char* k_endedMessage = "Ended";
    static constexpr const char* k_outOfTicketsPopupRequestMessage = "OutOfTicketsPopupRequest";

    // The context says who opens the screen: "Medallion", "Shop", "Reminder", "IntroductionPopup", "DeepLinking", "StartupRedirection",
    // "FreeTicketsPopup".
    FSSweepStakesMainScreen(ISweepStakeServicesPackage& services, std::string launchContext, bool blockOutOfTicketsPopup = false);

    // Whether the screen is there at once, without the curtain. To be set before it is pushed.
    bool SkipPresentationCeremony = false;

    const std::shared_ptr<const IFlowMessage>& PendingMessageFromChildState() const override { return m_pendingMessageFromChildState; }
    void SetPendingMessage(std::shared_ptr<const IFlowMessage> message) override { m_pendingMessageFromChildState = std::move(message); }
    // Whether the player has asked for a card, and the partner has yet to deal it or to say why not.
    bool IsCardExpected() const { return m_tryPlayEndPointInteraction || m_wasRefusedForTickets; }
    bool IsAboutToClose() const { return m_pendingMessageFromChildState == framework::FIStringCloseMessage::CloseMessage; }

    void OnSocialLinkSuccessPopupDismissed(bool) override;
    void Hide() override;
    void HideSharedUI() override;

protected:
    void OnViewProvided() override;
    void StateEntry_Attaching() override;
    void StateEntry_Foregrounding() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    using Card = std::optional<promo_play::EventCardState>;
    using RequestResult = promo_play::RequestResult;

    // Asks the player for a new sign-in or for the terms, where he lacks these, or closes the screen. True when it did either.
    bool EnforceGates();
    bool TermsAccepted() const;
    bool ShouldClose() const;
    void QueueDueMessages();
    bool IsShortOfTickets() const;
    bool HasTicketsToOffer() const;
    bool IsOutOfTicketsPopupDue() const;

    void LaunchPicker();
    void OnCardPickerLaunchSuccess(RequestResult result, const Card& card);
    void OnCardPickerLaunchFail(RequestResult result);
    void TellOfMissingTickets();
    void OfferTickets();
    void TransitionToTermsPopup();
    // Opens a popup over the screen, which stays as it is beneath.
    void PushPopup(FlowState& popup);

    void RequestEventCardState();
    void OnEventCardStateCheckSuccess(RequestResult result, const Card& card);
    void OnEventCardStateCheckFailed(RequestResult result);
    void OnScratched(RequestResult result, const std::optional<promo_play::ScratchResult>& scratch);
    void SetCardInProgress(bool isInProgress);

    engine::Task<> CheckForAuthentication();
    // Returns true when the partner has renewed the sign-in. When the partner refuses, the player is asked for another one, once.
    engine::Task<bool> RenewSignIn();

    const std::string m_launchContext;
    PromoPlayInteractionObserver<Card> m_checkEventCardStateInteraction, m_tryPlayEndPointInteraction;
    bool m_isCardInProgress = false;
    bool m_hasPartnerToldOfCard = false;  // whether the partner has said if a card is open
    int m_activeTokenRefreshes = 0;

    // What the next active frame has to do.
    engine::Maybe<FlowState> m_pendingFlowState;
    std::shared_ptr<const IFlowMessage> m_pendingMessageFromChildState;
    std::optional<RequestResult> m_launchEndPointFailResponse;
    bool m_wasRefusedForTickets = false;
    bool m_tokenRefreshPending = false;
    bool m_continueGamePopupPending = false;

    // Which of these screens the player has seen, as none is shown twice; only the offer of tickets comes again after each card.
    bool m_hasSeenOutOfTicketsPopup;
    bool m_hasSeenTokenRefreshRequiredPopup = false;
    bool m_termsShown = false;
    bool m_continueGamePopupSeen = false;
};

}  // namespace sweepstakes
