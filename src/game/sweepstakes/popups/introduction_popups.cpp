#include "game/sweepstakes/popups/introduction_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/ui/event_list.h"
#include "game/sweepstakes/screens/main_screen.h"
#include "game/sweepstakes/screens/sweep_stake_shared_ui.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace sweepstakes {

// What the coming-soon popup and the introduction have in common.
class FMSweepStakesAnnouncement : public FMSweepStakesPopup {
public:
    engine::Ref<foundation::LocalisedTextLabel> SubtitleText, DescriptionText, TimeLabel;
    engine::Ref<engine::SceneObject> TimeLabelPanel;

    void Describe(engine::Fields& f) override {
        FMSweepStakesPopup::Describe(f);
        f("SubtitleText", SubtitleText)("DescriptionText", DescriptionText)("TimeLabel", TimeLabel)("TimeLabelPanel", TimeLabelPanel);
    }
};

class FVSweepStakesAnnouncement : public FVSweepStakesPopup {
public:
    explicit FVSweepStakesAnnouncement(FMSweepStakesAnnouncement& mono) : FVSweepStakesPopup(mono), m_mono(mono) {}

protected:
    virtual std::string Description(const SweepStakeEventComponentProxy& theme) const = 0;
    // The text of the timer; none hides it.
    virtual std::optional<std::string> TimeText(const SweepStakeCompositeEvent& event) const = 0;

    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override {
        FVSweepStakesPopup::ApplyTheme(theme);
        Wear(m_mono.FlavourImage, theme.TryGetEventIntroductionFlavourImage());
        Wear(m_mono.TitleText, theme.PPTitle());
        Wear(m_mono.SubtitleText, theme.PPSubTitle());
        Wear(m_mono.DescriptionText, Description(theme));
    }

    void StateEntry_Presenting() override {
        FVSweepStakesPopup::StateEntry_Presenting();
        RefreshTimeLabel();
    }
    void StateUpdate_Interactive() override { RefreshTimeLabel(); }

private:
    void RefreshTimeLabel() {
        const std::optional<std::string> text = TimeText(Sweepstakes().SweepStakesEventProvider().CachedCompositeEvent());
        m_mono.TimeLabelPanel->SetActive(text.has_value());
        if (text) m_mono.TimeLabel->SetText(*text);
    }

    FMSweepStakesAnnouncement& m_mono;
};

class FVSweepStakesComingSoonPopup : public FVSweepStakesAnnouncement {
public:
    using FVSweepStakesAnnouncement::FVSweepStakesAnnouncement;

protected:
    engine::Maybe<SweepStakeCompositeEvent> EventToShow() const override {
        return Sweepstakes().SweepStakesEventProvider().CachedCompositeEvent();
    }
    std::string Description(const SweepStakeEventComponentProxy& theme) const override { return theme.PPComingSoonDescription(); }
    std::optional<std::string> TimeText(const SweepStakeCompositeEvent& event) const override {
        const auto start = event.TryGetStartTime();
        return start ? std::optional(TimeUntil(*start)) : std::nullopt;
    }
};

class FVSweepStakesIntroductionPopup : public FVSweepStakesAnnouncement {
public:
    using FVSweepStakesAnnouncement::FVSweepStakesAnnouncement;

protected:
    std::string Description(const SweepStakeEventComponentProxy& theme) const override { return theme.PPStartDescription(); }
    std::optional<std::string> TimeText(const SweepStakeCompositeEvent& event) const override {
        const auto cutOff = event.TryGetAmoeCutOffTime();
        if (!cutOff) return {};
        return *cutOff < Now() ? TextOf("Info[Event_Ended]") : TimeUntil(*cutOff);
    }
};

class FMSweepStakesComingSoonPopup : public FMSweepStakesAnnouncement {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVSweepStakesComingSoonPopup>(*this); }
};

class FMSweepStakesIntroductionPopup : public FMSweepStakesAnnouncement {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVSweepStakesIntroductionPopup>(*this); }
};

class FMSweepStakesInfoPopup : public FMSweepStakesPopup {
public:
    engine::Ref<sweepstakes::SweepStakeSharedUI> SweepStakeSharedUI;
    engine::Ref<engine::Image> TokenImage;
    std::array<engine::Ref<foundation::LocalisedTextLabel>, 4> InfoTexts;
    engine::EventList EnterPresentedState;
    std::string LocationTermsURL;  // where the rules say who may take part

    void SetTokenImage(const SpritePtr& sprite) override { Wear(TokenImage, sprite); }
    void SetTitleText(const std::string& text) override { Wear(TitleText, text); }

    void Describe(engine::Fields& f) override {
        FMSweepStakesPopup::Describe(f);
        f("SweepStakeSharedUI", SweepStakeSharedUI)("TokenImage", TokenImage)("EnterPresentedState", EnterPresentedState);
        f("Info1Text", InfoTexts[0])("Info2Text", InfoTexts[1])("Info3Text", InfoTexts[2])("Info4Text", InfoTexts[3]);
        f("LocationTermsURL", LocationTermsURL);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakesInfoPopup : public FVSweepStakesPopup {
public:
    explicit FVSweepStakesInfoPopup(FMSweepStakesInfoPopup& mono) : FVSweepStakesPopup(mono), m_mono(mono) {}

    const std::string& LocationTermsURL() const { return m_mono.LocationTermsURL; }

    void OnWillForeground() override {
        if (!IsFirstLook()) FVSweepStakesPopup::OnWillForeground();
    }

protected:
    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override {
        FVSweepStakesPopup::ApplyTheme(theme);
        SweepStakeViewThemePainter::Paint(theme, m_mono);
        const std::array texts{theme.PPInfo1(), theme.PPInfo2(), theme.PPInfo3(), theme.PPInfo4()};
        for (std::size_t i = 0; i < texts.size(); ++i) Wear(m_mono.InfoTexts[i], texts[i]);
    }

    engine::Routine PresentSequence() override { return IsFirstLook() ? PresentBehindCover() : FVSweepStakesPopup::PresentSequence(); }

    void StateEntry_Presented() override { m_mono.EnterPresentedState.Raise(); }

private:
    bool IsFirstLook() const { return !m_services->accountService->Account().Facet<sweepstakes::SweepStakesAccountData>().InfoSeenFlag(); }

    engine::Routine PresentBehindCover() {
        engine::Routine transition =
            m_mono.SweepStakeSharedUI->CreatePresentMaskedTransitionSequence(*m_services->cityManagerService, [this] {
                FVSweepStakesPopup::OnWillForeground();
                SetObjectActive(true);
                m_mono.GetAnimationFSMMono()->SkipToStateEnd(PresentAnimName());
            });
        while (transition.Step() || SharedUIAnimator().IsPlaying()) co_yield engine::k_nextFrame;
    }

    FMSweepStakesInfoPopup& m_mono;
};

std::unique_ptr<framework::FlowView> FMSweepStakesInfoPopup::CreateFlowView() { return std::make_unique<FVSweepStakesInfoPopup>(*this); }

static const engine::Registered<FMSweepStakesComingSoonPopup> s_comingSoonPopup;
static const engine::Registered<FMSweepStakesIntroductionPopup> s_introductionPopup;
static const engine::Registered<FMSweepStakesInfoPopup> s_infoPopup;

FSSweepStakesComingSoonPopup::FSSweepStakesComingSoonPopup(ISweepStakeServicesPackage& services) : Screen(services) {}

void FSSweepStakesComingSoonPopup::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    AccountData().SetComingSoonSeenTime(Now());
}

FSSweepStakesBase::ProcessResult FSSweepStakesComingSoonPopup::ProcessMessage(const IFlowMessage& message) {
    if (FollowLink(message, {SweepStakeTermsController::k_termsLinkId})) return ProcessResult::OK_Actioned;
    if (message.AsString() != "OK") return FSSweepStakesBase::ProcessMessage(message);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

FSSweepStakesIntroductionPopup::FSSweepStakesIntroductionPopup(ISweepStakeServicesPackage& services) : Screen(services) {}

void FSSweepStakesIntroductionPopup::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    AccountData().SetEventSeenFlag(true);
    AccountData().CountFeatureReminder(Now());
    m_services.accountService->Account().SetPendingSaveFlag();
}

FSSweepStakesBase::ProcessResult FSSweepStakesIntroductionPopup::ProcessMessage(const IFlowMessage& message) {
    if (FollowLink(message, {SweepStakeTermsController::k_termsLinkId})) return ProcessResult::OK_Actioned;
    const std::string text = message.AsString();
    if (text == "OK") {
        Stack()->Swap(NewState<FSSweepStakesMainScreen>("IntroductionPopup"));
    } else if (text == "Close") {
        Stack()->Pop();
    } else {
        return FSSweepStakesBase::ProcessMessage(message);
    }
    ReportInteraction(analytics::EventInteractionContext::EventIntroPopup, text == "OK" ? "PopupAccepted" : "PopupClosed");
    return ProcessResult::OK_ActionedExclusive;
}

FSSweepStakesInfoPopup::FSSweepStakesInfoPopup(ISweepStakeServicesPackage& services) : Screen(services) {}

void FSSweepStakesInfoPopup::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    m_savePending = m_savePending || !AccountData().InfoSeenFlag();
    AccountData().SetInfoSeenFlag(true);
    ReportInteraction(analytics::EventInteractionContext::EventInfoPopup);
}

FSSweepStakesBase::ProcessResult FSSweepStakesInfoPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == k_termsButtonMessage) {
        OpenPage(View()->LocationTermsURL());
        return ProcessResult::OK_ActionedExclusive;
    }
    if (text == "Close" && m_savePending) m_services.accountService->Account().SaveOnDevice();
    return FSSweepStakesBase::ProcessMessage(message);
}

}  // namespace sweepstakes
