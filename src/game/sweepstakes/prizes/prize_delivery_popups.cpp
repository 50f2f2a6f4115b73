/*
 * Runs the two popups around a prize that is sent by e-mail. The first asks for an address in two
 * fields; its view checks them on interactive updates and decides whether "OK" can be pressed,
 * while its flow state sends the address and polls the task. Success swaps the popup for a new
 * redemption attempt with the same redemption, and failure hands the result back to the view,
 * which turns it into an error text. The second popup shows the prize and where it goes, and "OK"
 * pops it.
 */
#include "game/sweepstakes/prizes/prize_delivery_popups.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/ui/text_field.h"
#include "engine/ui/widget_events.h"
#include "game/sweepstakes/prizes/prize_display.h"
#include "game/sweepstakes/redemption/redemption_interaction.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/foundation/utils/text_utils.h"
#include "kit/framework/flow/flow_input.h"

namespace sweepstakes {

using promo_play::RequestResult;

bool IsValidEmail(std::string_view text) {
    return text.find('@') != text.npos && text.find('.') != text.npos && foundation::StripControlChars(text) == text;
}

class FMSweepStakesPrizePopup : public FMSweepStakesPopup {
public:
    SweepStakePrizeDisplay Prize;

    void Describe(engine::Fields& f) override {
        FMSweepStakesPopup::Describe(f);
        f("Prize", Prize);
    }
};

class FVSweepStakesPrizePopup : public FVSweepStakesPopup {
public:
    explicit FVSweepStakesPrizePopup(FMSweepStakesPrizePopup& mono) : FVSweepStakesPopup(mono), m_prizeMono(mono) {}

    void ShowPrize(const Redemption& redemption) {
        m_prizeMono.Prize.Show(redemption.prizeSetting, redemption.rewardInfo, *m_services->localisationService);
    }

protected:
    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override {
        FVSweepStakesPopup::ApplyTheme(theme);
        Wear(m_prizeMono.FlavourImage, theme.TryGetSignInFlavourImage());
    }

private:
    FMSweepStakesPrizePopup& m_prizeMono;
};

class FMSweepStakeEmailVerification : public FMSweepStakesPrizePopup {
public:
    engine::Ref<engine::TextField> MainInputField, SecondaryInputField;
    engine::List<engine::Ref<engine::Image>> PanelTextFieldImages;
    engine::Ref<framework::FIButton> OkButton;
    engine::Ref<engine::SceneObject> CloseButton, ErrorPanel, BusyMarker;
    engine::Ref<foundation::LocalisedTextLabel> ErrorMessage;

    void Describe(engine::Fields& f) override {
        FMSweepStakesPrizePopup::Describe(f);
        f("MainInputField", MainInputField)("SecondaryInputField", SecondaryInputField)("PanelTextFieldImages", PanelTextFieldImages);
        f("OkButton", OkButton)("CloseButton", CloseButton)("ErrorPanel", ErrorPanel)("ErrorMessage", ErrorMessage);
        f("BusyMarker", BusyMarker);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakeEmailVerification : public FVSweepStakesPrizePopup {
public:
    explicit FVSweepStakeEmailVerification(FMSweepStakeEmailVerification& mono) : FVSweepStakesPrizePopup(mono), m_mono(mono) {}

    // The address; none unless it is valid, and the same in both fields.
    std::optional<std::string> TryGetSetEmail() const {
        // The result is a copy, as Email() is a view into the field's own text, which changes with
        // typing.
        return IsValidEmail(Email()) && InputEmailsMatch() ? std::optional<std::string>(Email()) : std::nullopt;
    }

    // Called before the request goes out. The close button gives way to the busy marker, the last
    // failure is forgotten so that its error doesn't show during the new attempt, and no field
    // stays selected.
    void BeginUpdate() {
        ShowWaiting(true);
        m_setEmailResponse.reset();
        Widgets().Select(nullptr);
    }

    // Brings the close button back and keeps the result, from which ErrorKey picks the text on the
    // next interactive update.
    void EndFailedUpdate(RequestResult result) {
        ShowWaiting(false);
        m_setEmailResponse = result;
    }

protected:
    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override {
        FVSweepStakesPrizePopup::ApplyTheme(theme);
        for (const auto& field : m_mono.PanelTextFieldImages) Wear(field, theme.TryGetPanelTextFieldImage(BorderOf(field)));
    }

    void StateEntry_Presenting() override {
        // The fields are emptied before RefreshOkButton, which reads them, so the button starts
        // grey.
        m_mono.MainInputField->SetText({});
        m_mono.SecondaryInputField->SetText({});
        ShowWaiting(false);
        m_mono.ErrorPanel->SetActive(false);
        m_setEmailResponse.reset();
        RefreshOkButton();
        FVSweepStakesPrizePopup::StateEntry_Presenting();
    }

    void StateEntry_Presented() override {
        if (Email().empty()) Widgets().Select(m_mono.MainInputField->Object());
    }

    // Checks the fields again on each update. While either field is edited no error shows, and the
    // result of the last attempt is dropped, as it was about the old text.
    void StateUpdate_Interactive() override {
        RefreshOkButton();
        const bool isTyping = m_mono.MainInputField->IsEditing() || m_mono.SecondaryInputField->IsEditing();
        if (isTyping) m_setEmailResponse.reset();
        const char* const error = isTyping ? nullptr : ErrorKey();
        m_mono.ErrorPanel->SetActive(error != nullptr);
        // The key is compared first, so that an unchanged error isn't localised again on each
        // update.
        if (error && m_mono.ErrorMessage->LocalisedKey() != error) m_mono.ErrorMessage->LocaliseWithKey(error);
    }

private:
    engine::WidgetEvents& Widgets() const { return m_mono.GetEngine().GetWidgetEvents(); }
    // The address without blanks: phones' keyboards add one to an address that they have suggested.
    std::string_view Email() const { return engine::Trim(m_mono.MainInputField->Text()); }
    bool InputEmailsMatch() const { return Email() == engine::Trim(m_mono.SecondaryInputField->Text()); }

    void ShowWaiting(bool isWaiting) {
        m_mono.CloseButton->SetActive(!isWaiting);
        m_mono.BusyMarker->SetActive(isWaiting);
    }

    void RefreshOkButton() {
        // The button follows the same test that ProcessMessage makes, so a grey button and a
        // refused "OK" go together.
        m_mono.OkButton->SetLocalState(TryGetSetEmail() ? framework::FlowInputState::Interactive : framework::FlowInputState::Grey);
    }

    const char* ErrorKey() const {
        if (Email().empty() && InputEmailsMatch()) return "Info[Sweepstakes_EmailBlank]";
        if (!IsValidEmail(Email()) || m_setEmailResponse == RequestResult::FailedInvalidEmail) return "Info[Sweepstakes_EmailValid]";
        if (m_setEmailResponse == RequestResult::FailedEmailInUse) return "Info[Sweepstakes_EmailInUse]";
        if (!InputEmailsMatch()) return "Info[Sweepstakes_EmailMatch]";
        return m_setEmailResponse ? "Info[Sweepstakes_EmailFailed]" : nullptr;
    }

    FMSweepStakeEmailVerification& m_mono;
    std::optional<RequestResult> m_setEmailResponse;  // the result of a failed update, until the player types again
};

std::unique_ptr<framework::FlowView> FMSweepStakeEmailVerification::CreateFlowView() {
    return std::make_unique<FVSweepStakeEmailVerification>(*this);
}

class FMSweepStakesCongratulationsPopup : public FMSweepStakesPrizePopup {
public:
    engine::Ref<foundation::LocalisedTextLabel> EmailAddressLabel;

    void Describe(engine::Fields& f) override {
        FMSweepStakesPrizePopup::Describe(f);
        f("EmailAddressLabel", EmailAddressLabel);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakesCongratulationsPopup : public FVSweepStakesPrizePopup {
public:
    explicit FVSweepStakesCongratulationsPopup(FMSweepStakesCongratulationsPopup& mono) : FVSweepStakesPrizePopup(mono), m_mono(mono) {}

    // Tells where the prize is sent. The address is empty if it was lost with the partner's answer.
    void ShowEmailAddress(const std::string& address) {
        if (address.empty()) return m_mono.EmailAddressLabel->LocaliseWithKey("Info[Sweepstake_PrizeSent]");
        m_mono.EmailAddressLabel->LocaliseWithKey("Info[CanadianMathQuestion_RewardProvider]", {address});
    }

private:
    FMSweepStakesCongratulationsPopup& m_mono;
};

std::unique_ptr<framework::FlowView> FMSweepStakesCongratulationsPopup::CreateFlowView() {
    return std::make_unique<FVSweepStakesCongratulationsPopup>(*this);
}

static const engine::Registered<FMSweepStakeEmailVerification> s_emailVerification;
static const engine::Registered<FMSweepStakesCongratulationsPopup> s_congratulationsPopup;

FSSweepStakeEmailVerification::FSSweepStakeEmailVerification(ISweepStakeServicesPackage& services, Redemption redemption)
    : Screen(services), m_redemption(std::move(redemption)) {}

void FSSweepStakeEmailVerification::OnViewProvided() {
    FSSweepStakesBase::OnViewProvided();
    View()->ShowPrize(m_redemption);
}

void FSSweepStakeEmailVerification::StateUpdate_Active() {
    FSSweepStakesBase::StateUpdate_Active();
    if (!m_emailVerificationTask || !m_emailVerificationTask->IsCompleted()) return;

    // Failed stands if the task yields no result, so such an attempt ends like a refused one.
    RequestResult result = RequestResult::Failed;
    // The exchange empties m_emailVerificationTask before the result is read. However the attempt
    // ended, ProcessMessage then takes messages again, and the result is read once.
    engine::Guarded("Sending an e-mail address", [&] { result = std::exchange(m_emailVerificationTask, std::nullopt)->Result(); });
    // A player who already has an address needs no new one, so that answer leads on like a
    // success.
    if (result == RequestResult::Success || result == RequestResult::FailedPlayerAlreadyHasEmail) {
        Stack()->Swap(NewState<FSRedemptionInteraction>(m_redemption));
    } else {
        View()->EndFailedUpdate(result);
    }
}

FSSweepStakesBase::ProcessResult FSSweepStakeEmailVerification::ProcessMessage(const IFlowMessage& message) {
    // While a request runs, all messages are ignored: a second "OK" would replace the running
    // task, and closing would leave its result unread.
    if (m_emailVerificationTask) return ProcessResult::OK_Ignored;
    auto& view = *View();
    const std::optional<std::string> email = view.TryGetSetEmail();
    // "OK" without a valid pair of addresses goes to the base like other messages.
    if (message.AsString() != "OK" || !email) return FSSweepStakesBase::ProcessMessage(message);
    view.BeginUpdate();
    m_emailVerificationTask = Sweepstakes().PromotionalPlayService().TryUpdateEmail(*email);
    return ProcessResult::OK_ActionedExclusive;
}

FSSweepStakesCongratulationsPopup::FSSweepStakesCongratulationsPopup(ISweepStakeServicesPackage& services, std::string emailAddress,
                                                                     Redemption redemption)
    : Screen(services), m_emailAddress(std::move(emailAddress)), m_redemption(std::move(redemption)) {}

void FSSweepStakesCongratulationsPopup::OnViewProvided() {
    FSSweepStakesBase::OnViewProvided();
    auto& view = *View();
    view.ShowPrize(m_redemption);
    view.ShowEmailAddress(m_emailAddress);
}

FSSweepStakesBase::ProcessResult FSSweepStakesCongratulationsPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "OK") return FSSweepStakesBase::ProcessMessage(message);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace sweepstakes
