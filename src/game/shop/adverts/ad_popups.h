#pragma once

#include "game/framework/match_game_scene_services.h"
#include "game/framework/world_flow_bases.h"

// The popups around a rewarded advert.
namespace shop {

enum class AdLoadingMode { Loading, Error };

class IAdLoadingPopup {
public:
    virtual ~IAdLoadingPopup() = default;

    // Closes the popup: the wait for the advert is over, however it went.
    virtual void OnAdCompleted() = 0;
};

// Says that the advert is on its way, or that there is none. Its close button comes after a while.
class FMAdLoadingPopupBase : public framework::FMAnimated {
public:
    engine::Ref<engine::SceneObject> CloseButton, LoadingParent, NoVideoAvailableParent;
    float TimeUntilCloseButtonAppears = 0;  // in seconds

    void SetMode(AdLoadingMode mode);

    void Describe(engine::Fields& f) override;
};

class FMAdLotteryLoadingPopup : public FMAdLoadingPopupBase {
public:
    const presentation::ArbitrationPreferencesList& ArbitrationPreferences() const { return m_arbitrationPreferences; }

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    presentation::ArbitrationPreferencesList m_arbitrationPreferences;
};

class FMMatchGameAdLoadingPopup : public FMAdLoadingPopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class IAdLoadingPopupView {
public:
    virtual ~IAdLoadingPopupView() = default;
    virtual void Init(AdLoadingMode mode) = 0;
};

template <class SceneServicesType>
class FSAdLoadingPopupBase : public framework::FSCommonServicedBase<SceneServicesType>, public IAdLoadingPopup {
public:
    FSAdLoadingPopupBase(SceneServicesType& services, AdLoadingMode mode, std::function<void()> onPopupDismissed)
        : Base(services), m_mode(mode), m_onPopupDismissedDelegate(std::move(onPopupDismissed)) {}

    void OnAdCompleted() override { m_pop = true; }

protected:
    using Base = framework::FSCommonServicedBase<SceneServicesType>;
    using ProcessResult = framework::IFlowMessage::ProcessResult;

    void OnViewProvided() override {
        Base::OnViewProvided();
        this->template ViewAs<IAdLoadingPopupView>()->Init(m_mode);
    }

    void StateUpdate_Active() override {
        if (!m_pop) return Base::StateUpdate_Active();
        this->Stack()->Pop();
    }

    ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        if (message.AsString() != "Close") return Base::ProcessMessage(message);
        if (this->SendAnalytics()) this->AnalyticsBuilder().SetOutcome("close");
        this->Stack()->Pop();
        if (m_onPopupDismissedDelegate) m_onPopupDismissedDelegate();
        return ProcessResult::OK_ActionedExclusive;
    }

private:
    const AdLoadingMode m_mode;
    const std::function<void()> m_onPopupDismissedDelegate;
    bool m_pop = false;
};

// The next two popups serve all adverts on the board, not only the lottery's: one while an advert is slow, one when it has failed.
class FSAdLotteryLoadingPopup : public framework::Screen<FSAdLoadingPopupBase<world::WorldSceneServices>, FMAdLotteryLoadingPopup> {
public:
    FSAdLotteryLoadingPopup(world::WorldSceneServices& services, std::function<void()> onDismissed)
        : Screen(services, AdLoadingMode::Loading, std::move(onDismissed)) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }
};

class FSAdLotteryLoadingErrorPopup : public framework::Screen<FSAdLoadingPopupBase<world::WorldSceneServices>, FMAdLotteryLoadingPopup> {
public:
    FSAdLotteryLoadingErrorPopup(world::WorldSceneServices& services, std::function<void()> onDismissed)
        : Screen(services, AdLoadingMode::Error, std::move(onDismissed)) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }
};

class FSMatchGameAdLoadingPopup
    : public framework::Screen<FSAdLoadingPopupBase<match_scene::MatchGameSceneServices>, FMMatchGameAdLoadingPopup> {
public:
    using Screen::Screen;
};

class FMAdConsentPopup : public framework::FMAnimated {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<framework::FVAnimated>(*this); }
};

// Asks whether adverts may be chosen for the player. He gets his advert either way.
class FSAdConsentPopup : public framework::Screen<framework::FSServicedBase<framework::CommonSceneServices>, FMAdConsentPopup> {
public:
    enum class ResultEnum { Accept, Decline };

    FSAdConsentPopup(framework::CommonSceneServices& services, std::function<void(ResultEnum)> onCompletion)
        : Screen(services), m_onCompletionDelegate(std::move(onCompletion)) {}

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    const std::function<void(ResultEnum)> m_onCompletionDelegate;
};

}  // namespace shop
