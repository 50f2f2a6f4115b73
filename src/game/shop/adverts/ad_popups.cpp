#include "game/shop/adverts/ad_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/compliance/gdpr_service.h"
#include "kit/framework/time/time_provider.h"

namespace shop {

namespace {

const engine::Registered<FMAdLotteryLoadingPopup> s_worldAdLoadingPopup;
const engine::Registered<FMMatchGameAdLoadingPopup> s_matchGameAdLoadingPopup;
const engine::Registered<FMAdConsentPopup> s_adConsentPopup;

template <class Base>
class FVAdLoadingPopupBase : public Base, public IAdLoadingPopupView {
public:
    template <class Mono>
    explicit FVAdLoadingPopupBase(Mono& mono) : Base(mono), m_popup(mono) {}

    void Init(AdLoadingMode mode) override { m_popup.SetMode(mode); }

protected:
    void StateEntry_Presenting() override {
        Base::StateEntry_Presenting();
        m_popup.CloseButton->SetActive(false);
    }
    void StateEntry_Interactive() override {
        Base::StateEntry_Interactive();
        m_timeOfInteractionStart = this->m_services->timeProvider->UtcNow();
    }
    void StateUpdate_Interactive() override {
        Base::StateUpdate_Interactive();
        const engine::TimeSpan shown = this->m_services->timeProvider->UtcNow() - m_timeOfInteractionStart;
        // The time that has passed may be negative, as the trusted time may be put back.
        if (std::abs(shown.TotalSeconds()) >= m_popup.TimeUntilCloseButtonAppears) m_popup.CloseButton->SetActive(true);
    }

private:
    FMAdLoadingPopupBase& m_popup;
    engine::DateTime m_timeOfInteractionStart;
};

using FVAdLotteryLoadingPopup = FVAdLoadingPopupBase<framework::FVAnimatedArbitratedUI<FMAdLotteryLoadingPopup, world::WorldSceneServices>>;

using FVInLevel = framework::FVAnimatedSharedUI<match_scene::MatchGameSceneServices, framework::MatchHUDTypes>;

class FVMatchGameAdLoadingPopup : public FVAdLoadingPopupBase<FVInLevel> {
public:
    using FVAdLoadingPopupBase::FVAdLoadingPopupBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        using MatchHUDArbitration = presentation::SharedUIService<framework::MatchHUDTypes>::Manager;
        return MatchHUDArbitration::All(1, false, {{framework::MatchHUDTypes::BackgroundFade, 2, true}});
    }
};

}  // namespace

void FMAdLoadingPopupBase::SetMode(AdLoadingMode mode) {
    LoadingParent->SetActive(mode == AdLoadingMode::Loading);
    NoVideoAvailableParent->SetActive(mode == AdLoadingMode::Error);
}

void FMAdLoadingPopupBase::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("CloseButton", CloseButton)("TimeUntilCloseButtonAppears", TimeUntilCloseButtonAppears);
    f("LoadingParent", LoadingParent)("NoVideoAvailableParent", NoVideoAvailableParent);
}

void FMAdLotteryLoadingPopup::Describe(engine::Fields& f) {
    FMAdLoadingPopupBase::Describe(f);
    f("ArbitrationPreferences", m_arbitrationPreferences);
}

std::unique_ptr<framework::FlowView> FMAdLotteryLoadingPopup::CreateFlowView() { return std::make_unique<FVAdLotteryLoadingPopup>(*this); }

std::unique_ptr<framework::FlowView> FMMatchGameAdLoadingPopup::CreateFlowView() {
    return std::make_unique<FVMatchGameAdLoadingPopup>(*this);
}

framework::IFlowMessage::ProcessResult FSAdConsentPopup::ProcessMessage(const framework::IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == "OpenPrivacyURL") {
        m_services.gdprService->ShowPrivacyPolicy(false);
    } else if (text == "Accept" || text == "Decline") {
        Stack()->Pop();
        m_onCompletionDelegate(text == "Accept" ? ResultEnum::Accept : ResultEnum::Decline);
    } else {
        return FSServicedBase::ProcessMessage(message);
    }
    return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

}  // namespace shop
