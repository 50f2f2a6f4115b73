#pragma once

#include "game/sweepstakes/event/composite_event.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "kit/presentation/counters/observer_view.h"

namespace engine {
class CanvasGroup;
class ClipPlayer;
class Input;
}  // namespace engine
namespace framework {
class FIButton;
}

namespace sweepstakes {

class SweepStakeObserverViewMono : public presentation::ObserverViewMono<SweepStakeEventObservablesEnum> {};
using SweepStakeObserverViewController = presentation::ObserverViewController<SweepStakeEventObservablesEnum, std::int64_t, std::monostate>;

// The badge with the number of prizes that wait. It is hidden when there are none.
class RedeemablesObserverViewController : public SweepStakeObserverViewController {
public:
    explicit RedeemablesObserverViewController(SweepStakeObserverViewMono& mono) : ObserverViewController(mono), m_badge(mono.Object()) {}

    bool DisableObserver = false;  // set while another screen lies above, so that the badge doesn't give away what a card has won

protected:
    void SetCurrency(std::int64_t count) override;

private:
    engine::SceneObject& m_badge;
};

// The play button. Its face follows the sign-in, the open card, the balance and the event's phases.
class SweepStakesMainScreenPlayButton {
public:
    void Refresh(const ISweepStakeServicesPackage& services, std::int64_t tickets, bool isCardInProgress);
    void PlayInsufficientBalanceAnimation();
    void SetRaycastBlockingButtonRaycastTarget(bool catchesTaps);
    void Describe(engine::Fields& f);

private:
    void ShowWords(const std::string& key);
    void ShowCost(int cost);
    void SetCostVisibility(bool isVisible);
    void SetVisibility(bool showsButton, bool showsEndedPanel);

    engine::Ref<foundation::LocalisedTextLabel> m_playButtonPrefixLabel, m_playButtonCostLabel, m_playButtonContinueLabel;
    engine::Ref<engine::Image> m_purchaseButtonImage, m_purchaseButtonRaycastBlockingImage;
    engine::Ref<framework::FIButton> m_purchaseButton;
    engine::Ref<engine::SceneObject> m_eventEndedPanel;
    engine::Ref<engine::ClipPlayer> m_insufficientBalanceAnimation;  // may be none
};

// Counts down to the end of the event's present phase.
class SweepStakesMainScreenTimer {
public:
    void Refresh(const ISweepStakeServicesPackage& services) const;
    void Describe(engine::Fields& f);

private:
    std::string m_timeRemainingPostFix;  // a text's key
    engine::Ref<foundation::LocalisedTextLabel> m_standardTimeLabel, m_graceTimeLabel, m_grace2TimeLabel;
    engine::Ref<engine::SceneObject> m_standardTimePanel, m_graceTimePanel, m_endedPanel;
};

enum class SweepStakesTabsEnum { Collection, Prizes };

// Each tab has the states "On" and "Off".
class SweepStakesTabsMono : public engine::Component {
public:
    void ShowTab(SweepStakesTabsEnum tab);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_collectionsTab, m_prizesTab;
    engine::Ref<framework::FIButton> m_collectionsTabFIButton, m_prizesTabFIButton;
};

// Lets the tabs follow the screen that comes to the front.
class SweepStakeTabsController : public engine::Living {
public:
    SweepStakeTabsController(presentation::FlowSpyRepeater& flowSpy, SweepStakesTabsMono& tabs);

private:
    void OnFlowStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum newState);

    SweepStakesTabsMono& m_tabs;
};

// The tip on the prizes' screen. Its template opens it; it goes at the next touch, wherever that is.
class SweepStakePrizesScreenToolTip {
public:
    // Called once a frame, while the tip can be seen.
    void Update(const engine::Input& input);
    void Describe(engine::Fields& f);

private:
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<presentation::AnimationFSMMono> m_animation;
    bool m_dismissPending = false;
};

}  // namespace sweepstakes
