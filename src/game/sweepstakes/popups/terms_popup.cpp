#include "game/sweepstakes/popups/terms_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

class FMSweepStakeTermsPopup : public FMSweepStakesPopup {
public:
    engine::Ref<foundation::LocalisedTextLabel> LegalText, ErrorText, TimeLabel;
    engine::Ref<engine::SceneObject> TimeLabelPanel, BusyMarker;

    void SetErrorText(const std::string& text) {
        ErrorText->SetText(text);
        ErrorText->Object().SetActive(!text.empty());
    }

    void Describe(engine::Fields& f) override {
        FMSweepStakesPopup::Describe(f);
        f("LegalText", LegalText)("ErrorText", ErrorText)("TimeLabel", TimeLabel)("TimeLabelPanel", TimeLabelPanel);
        f("BusyMarker", BusyMarker);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakeTermsPopup : public FVSweepStakesPopup {
public:
    explicit FVSweepStakeTermsPopup(FMSweepStakeTermsPopup& mono) : FVSweepStakesPopup(mono), m_mono(mono) {}

    void SetErrorText(const std::string& text) { m_mono.SetErrorText(text); }

protected:
    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override {
        FVSweepStakesPopup::ApplyTheme(theme);
        Wear(m_mono.TitleText, theme.PPTitle());
        if (!theme.PPTitle().empty()) ShowLegalText(theme.PPTitle());
    }

    void StateEntry_Presenting() override {
        SetErrorText({});
        ShowLegalText(TextOf("Header[Sweepstake]"));
        FVSweepStakesPopup::StateEntry_Presenting();
        RefreshTimeLabel();
    }
    void StateUpdate_Presenting() override {
        RefreshTimeLabel();
        FVSweepStakesPopup::StateUpdate_Presenting();
    }
    void StateUpdate_Interactive() override {
        RefreshTimeLabel();
        m_mono.BusyMarker->SetActive(InputState() != framework::FlowInputState::Interactive);
    }
    void StateExit_Interactive() override {
        m_mono.BusyMarker->SetActive(false);
        FVSweepStakesPopup::StateExit_Interactive();
    }

private:
    void ShowLegalText(const std::string& title) {
        Wear(m_mono.LegalText, m_services->localisationService->GetLocalisedTextWithSingleParamFromKey("Info[TermsDescription]", title));
    }

    void RefreshTimeLabel() {
        const auto event = EventToShow();
        if (!event) return;
        auto end = event->TryGetAmoeCutOffTime();
        if (end && *end <= Now()) end = event->TryGetEndTime();  // until the event's end the player can redeem what he has won
        m_mono.TimeLabelPanel->SetActive(end || Sweepstakes().SweepStakeLoginProvider().LoggedIn());
        if (!end) {
            m_mono.TimeLabel->SetText(TextOf("Info[ComingSoon]"));
        } else {
            m_mono.TimeLabel->SetText(*end > Now() ? ShortTimeUntil(*end) : TextOf("Info[Event_Ended]"));
        }
    }

    FMSweepStakeTermsPopup& m_mono;
};

std::unique_ptr<framework::FlowView> FMSweepStakeTermsPopup::CreateFlowView() { return std::make_unique<FVSweepStakeTermsPopup>(*this); }

static const engine::Registered<FMSweepStakeTermsPopup> s_termsPopup;

FSSweepStakeTermsPopup::FSSweepStakeTermsPopup(ISweepStakeServicesPackage& services) : Screen(services) {}

void FSSweepStakeTermsPopup::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    ReportInteraction(analytics::EventInteractionContext::EventTermsPopup);
}

void FSSweepStakeTermsPopup::StateUpdate_Active() {
    if (Sweepstakes().IsClosedForPlayer()) {
        Stack()->Pop();
        return;
    }
    if (m_approveDocumentsTask && m_approveDocumentsTask->IsCompleted()) {
        if (EvaluateApproval(*std::exchange(m_approveDocumentsTask, std::nullopt))) {
            Stack()->Pop();
            return;
        }
        m_view->SetInputState(framework::FlowInputState::Interactive);
    }
    FSSweepStakesBase::StateUpdate_Active();
}

bool FSSweepStakeTermsPopup::EvaluateApproval(const Approval& approval) {
    if (approval.Status() != engine::TaskStatus::Done) {
        LogWarning(Sweepstakes().Logger(), "ApproveDocumentsTask did not complete successfully (status: {}) ",
                   engine::EnumName(approval.Status()));
        return false;
    }
    const SweepStakeTermsController::ApproveTermsResult answer = approval.Result();
    const std::string result(engine::EnumName(answer.RequestResult));
    ReportInteraction(analytics::EventInteractionContext::EventTermsPopup, answer.Success ? "TermsAccepted" : result);
    if (answer.Success) return true;
    LogWarning(Sweepstakes().Logger(), "Task had unsuccessful RequestResult: {} ({})", result, answer.Message);
    View()->SetErrorText(fmt::format("Error approving documents. RequestResult: {} Message:{}", result, answer.Message));
    return false;
}

FSSweepStakesBase::ProcessResult FSSweepStakeTermsPopup::ProcessMessage(const IFlowMessage& message) {
    if (FollowLink(message, {SweepStakeTermsController::k_termsLinkId, SweepStakeTermsController::k_locationsLinkId}))
        return ProcessResult::OK_Actioned;
    const std::string text = message.AsString();
    if (text == "Close") ReportInteraction(analytics::EventInteractionContext::EventTermsPopup, "PopupClosed");
    if (text != "OK") return FSSweepStakesBase::ProcessMessage(message);

    View()->SetErrorText({});
    m_approveDocumentsTask = Sweepstakes().SweepStakeTermsController().TryApproveTerms();
    m_view->SetInputState(framework::FlowInputState::Grey);
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace sweepstakes
