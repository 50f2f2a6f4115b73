#pragma once

#include "game/sweepstakes/screens/main_screen_parts.h"

namespace engine {
class Canvas;
}

namespace sweepstakes {

class SweepStakeBoardViewMono;
class SweepStakeSharedUI;

// The sort order of the prizes' canvas; the main screen's two canvases lie just above and below it. When they are opened from the
// shop, they have to lie over the shop.
int SweepStakesSortOrder(std::string_view launchContext);

class FMSweepStakesMainScreen : public shop::FMShopScreen, public ISweepStakeThemableView {
public:
    engine::Ref<SweepStakeObserverViewMono> TicketsCurrencyViewMono, RedeemablesCountViewMono;
    engine::Ref<engine::SceneObject> TicketCount;
    engine::Ref<SweepStakeBoardViewMono> BoardViewMono;
    engine::Ref<SweepStakesTabsMono> Tabs;
    SweepStakePrizesScreenToolTip ToolTip;
    SweepStakesMainScreenTimer Timer;
    SweepStakesMainScreenPlayButton PlayButton;
    engine::Ref<engine::SceneObject> BusyMarker;  // on the play button, while the partner deals a card
    engine::Ref<engine::Canvas> Canvas, BackgroundCanvas;
    engine::Ref<sweepstakes::SweepStakeSharedUI> SweepStakeSharedUI;

    void SetTokenImage(const SpritePtr& sprite) override;
    void SetBoardImage(const SpritePtr& sprite) override { Wear(m_boardImage, sprite); }
    void SetScreenBackgroundImage(const SpritePtr& sprite) override { Wear(m_screenBackgroundImage, sprite); }
    void SetHeaderPanelImage(const SpritePtr& sprite) override { Wear(m_headerPanelImage, sprite); }
    void SetHeaderPanelStretcherImage(const SpritePtr& sprite) override { Wear(m_headerPanelStretcherImage, sprite); }
    void SetTabPanelImage(const SpritePtr& sprite) override { Wear(m_tabPanelImage, sprite); }
    void SetCloseButtonImage(const SpritePtr& sprite) override { Wear(m_closeButtonImage, sprite); }
    void SetPrizeRibbonImage(const SpritePtr& sprite) override { Wear(m_prizeRibbonImage, sprite); }
    void SetTitleText(const std::string& text) override { Wear(m_titleText, text); }
    void SetGraceTimerLabelText(const std::string& text) override { Wear(m_graceTimerLabel, text); }
    void SetGraceMessage1Text(const std::string& text) override { Wear(m_graceMessage1Text, text); }
    void SetPrizePoolLabel(const std::string& text) { Wear(m_prizePoolLabel, text); }
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_prizePoolLabel, m_titleText, m_graceTimerLabel, m_graceMessage1Text;
    engine::List<engine::Ref<engine::Image>> m_tokenImages;
    engine::Ref<engine::Image> m_boardImage, m_screenBackgroundImage, m_headerPanelImage, m_headerPanelStretcherImage;
    engine::Ref<engine::Image> m_tabPanelImage, m_closeButtonImage, m_prizeRibbonImage;
};

// Shows the tickets, the board of stickers, the countdown and the play button. The view stays under everything that it opens.
class FVSweepStakesMainScreen : public framework::FVAnimatedArbitratedUI<FMSweepStakesMainScreen, ISweepStakeServicesPackage> {
public:
    explicit FVSweepStakesMainScreen(FMSweepStakesMainScreen& mono);

    // Who has opened the screen; to be set before the view is presented.
    void SetLaunchContext(std::string context) { m_launchContext = std::move(context); }
    bool SkipPresentationCeremony = false;

    void SetCardInProgress(bool isInProgress) { m_isCardInProgress = isInProgress; }
    // Sets the animations that play when the next screen comes over this one, and when that has gone; empty for none.
    void SetBackgroundAnimations(std::string background = {}, std::string foreground = {});
    void OnEnteringCardPicker();
    void PlayButtonInsufficientBalanceAnimation() { m_mono.PlayButton.PlayInsufficientBalanceAnimation(); }
    // When the view's state leaves next, the view stays visible behind the screen that follows.
    void LeaveStanding();
    void HideSharedUI() { RemoveSharedUIContestants(); }

    // Does nothing: the HUD makes way behind the curtain, not before it.
    void OnWillForeground() override {}

protected:
    void OnServicesAvailable() override;
    engine::Routine PresentSequence() override;
    engine::Routine DismissSequence() override;

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateExit_Interactive() override;
    void StateEntry_Backgrounding() override;
    void StateUpdate_Backgrounded() override { UpdateHeader(); }  // the header can also be seen above the prizes' screen
    void StateEntry_Foregrounding() override;
    void StateEntry_Dismissing() override;
    void StateExit_Dismissing() override;

private:
    SweepStakesEventProvider& Events() const;
    void OnEventChanged(SweepStakeCompositeEvent& event);
    void OnPlayersEventSet(const promo_play::PromotionalPlayEvent&) { RefreshBoardView(); }
    void ShowPrizePool(const SweepStakeCompositeEvent& event);
    void RefreshBoardView();
    void RefreshPlayButton();
    void UpdateHeader();
    void SetSortOrder(int order);
    void Appear();
    void PlayUnlessCurrent(const std::string& stateName);
    void Release();

    FMSweepStakesMainScreen& m_mono;
    // The three controllers are there from when the state gives the view its services until it is dismissed.
    std::optional<SweepStakeObserverViewController> m_ticketCurrencyViewController;
    std::optional<RedeemablesObserverViewController> m_redeemablesCountViewController;
    std::optional<SweepStakeTabsController> m_sweepStakeTabsController;
    std::string m_launchContext, m_backgroundAnimationName, m_foregroundAnimationName;
    bool m_isCardInProgress = false;
    bool m_isLeftStanding = false;
};

}  // namespace sweepstakes
