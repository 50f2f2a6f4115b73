/*
 * Shows the list of prizes and leads from it to redeeming one. The view listens to the event
 * provider and to redeemed prizes while it is presented, and fills the entries from the event; an
 * entry's button sends a message to the flow state, which goes on to the maths question or
 * straight to the request. The flow state also watches the connection and the event's end. When
 * the screen closes with the main screen, it leaves a close message there, and the view waits for
 * the curtain before it clears the list.
 */
#include "game/sweepstakes/prizes/prizes_screen.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/touch_receiver.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/sweepstakes/popups/introduction_popups.h"
#include "game/sweepstakes/popups/reminder_popups.h"
#include "game/sweepstakes/prizes/prize_entry.h"
#include "game/sweepstakes/redemption/canadian_math_question_popups.h"
#include "game/sweepstakes/redemption/redemption_interaction.h"
#include "game/sweepstakes/screens/main_screen_view.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/scenes/shared_states.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

// Tells, once play has stopped, how long the player can still redeem the prizes that he has. The list makes room for it.
class SweepStakesPrizeReminder {
public:
    void Refresh(const SweepStakeCompositeEvent& event, const framework::CommonSceneServices& services) const {
        const engine::DateTime now = services.timeProvider->UtcNow();
        const auto lastChance = event.TryGetLastChanceTime(), end = event.TryGetEndTime();
        // All must hold: the last chance has begun, the end is known and at least one prize can be
        // redeemed. The test of end also makes *end below valid.
        const bool isShown =
            lastChance && *lastChance <= now && end && event.GetCurrent(SweepStakeEventObservablesEnum::RedeemablesCount) > 0;
        // Comes before the return, so that the panel also goes when its reason has gone. Past the
        // end it can stay, with the last time it showed.
        SetPanelVisibility(isShown);
        if (!isShown || *end <= now) return;
        m_timeLabel->SetText(
            services.localisationService->LocaliseTimeSpan(*end - now, foundation::TimeLocalisationManager::TimeFormatType::ShortVariable));
    }

    void Describe(engine::Fields& f) {
        f("TimeLabel", m_timeLabel)("ScrollView", m_scrollView)("ScrollViewOffset", m_scrollViewOffset)("Panel", m_panel);
    }

private:
    void SetPanelVisibility(bool isShown) const {
        // Returns if nothing changes, so that the placement is written on a change and not on each
        // update.
        if (isShown == m_panel->IsActive()) return;
        engine::RectPlacement placement = m_scrollView->Placement();
        // Sets the upper offsets anew instead of adding to them, so repeated showing can't shift
        // the list further. With an m_scrollViewOffset of -80, the list's upper offset goes to -80
        // and later back to 0.
        placement.SetOffsets(placement.OffsetMin(), {0, isShown ? m_scrollViewOffset : 0});
        m_scrollView->SetPlacement(placement);
        m_panel->SetActive(isShown);
    }

    engine::Ref<engine::Label> m_timeLabel;
    engine::Ref<engine::SceneObject> m_scrollView, m_panel;
    float m_scrollViewOffset = 0;
};

class FMSweepStakesPrizesScreen : public shop::FMShopScreen {
public:
    engine::List<engine::Ref<framework::FIButton>> SharedButtons;  // the buttons of the main screen
    engine::Ref<engine::ScrollView> List;
    engine::Ref<engine::SceneObject> EntriesParent, BusyMarker;
    engine::Shared<engine::Template> PrizeTemplate;
    SweepStakesPrizeReminder PrizeReminder;
    SweepStakePrizesScreenToolTip ToolTip;
    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<engine::TouchReceiver> TouchReceiver;
    engine::Ref<presentation::AnimationFSMMono> FeatureTransitionAnimator;  // the curtain

    void Describe(engine::Fields& f) override {
        FMShopScreen::Describe(f);
        f("SharedButtons", SharedButtons)("List", List)("EntriesParent", EntriesParent)("PrizeTemplate", PrizeTemplate);
        f("PrizeReminder", PrizeReminder)("ToolTip", ToolTip)("Canvas", Canvas)("TouchReceiver", TouchReceiver);
        f("FeatureTransitionAnimator", FeatureTransitionAnimator)("BusyMarker", BusyMarker);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakesPrizesScreen : public framework::FVAnimatedArbitratedUI<FMSweepStakesPrizesScreen, ISweepStakeServicesPackage> {
public:
    explicit FVSweepStakesPrizesScreen(FMSweepStakesPrizesScreen& mono) : FVAnimatedArbitratedUI(mono), m_mono(mono) {
        m_remainActiveInBackground = true;
    }

    void SetLaunchContext(std::string_view context) { m_mono.Canvas->SetSortOrder(SweepStakesSortOrder(context)); }

    // Says whether the main screen closes together with the list. If so, the flow goes on at once, and the list stays until the
    // main screen's curtain hides it.
    void SetIsClosingFullFeature(bool isClosing) {
        m_isClosingFullFeature = isClosing;
        SetDismissMode(isClosing ? framework::FlowViewDismissMode::FireAndForget : framework::FlowViewDismissMode::Blocking);
    }

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override {
        engine::List<framework::IFlowInput*> inputs = FVAnimatedArbitratedUI::FindEmbeddedInputs();
        // The shared buttons are added to the base's inputs, so that they work for this screen
        // too.
        for (const auto& button : m_mono.SharedButtons) inputs.Add(&*button);
        return inputs;
    }

    void StateEntry_Presenting() override {
        FVAnimatedArbitratedUI::StateEntry_Presenting();
        // Both subscriptions are undone in StateEntry_Dismissing; one without the other would
        // leave a listener behind or add it twice.
        Sweepstakes().PromotionalPlayService().RewardRedeemed.Add(this, &FVSweepStakesPrizesScreen::OnPrizeRedeemed);
        Sweepstakes().SweepStakesEventProvider().EventRefreshed.Add(this, &FVSweepStakesPrizesScreen::RefreshRedeemables);
        // A former closing may have left the flag set.
        SetIsClosingFullFeature(false);
        SetObjectActive(true);
        RefreshRedeemables(Event());
        // Stopped first, so that a scroll still under way doesn't carry the list off its new
        // position.
        m_mono.List->StopMovement();
        m_mono.List->SetVerticalPosition(1);
    }

    void StateUpdate_Presenting() override {
        // Refreshed before the first interactive update too, so that the list doesn't jump when
        // the reminder takes its room.
        m_mono.PrizeReminder.Refresh(Event(), *m_services);
        FVAnimatedArbitratedUI::StateUpdate_Presenting();
    }

    void StateEntry_Interactive() override {
        m_mono.TouchReceiver->SetEnabled(true);
        FVAnimatedArbitratedUI::StateEntry_Interactive();
    }

    void StateUpdate_Interactive() override {
        Sweepstakes().SweepStakesEventProvider().KeepUpToDate();
        m_mono.ToolTip.Update(m_mono.GetEngine().GetInput());
        m_mono.PrizeReminder.Refresh(Event(), *m_services);
    }

    void StateExit_Interactive() override {
        m_mono.TouchReceiver->SetEnabled(false);
        FVAnimatedArbitratedUI::StateExit_Interactive();
    }

    // Shows the busy marker while a prize is requested: the request is the only state over the list that has no view.
    void StateUpdate_Backgrounded() override { m_mono.BusyMarker->SetActive(!ParentFlowState()->Stack()->Top()->View()); }
    // StateUpdate_Backgrounded, which sets the marker, no longer runs once the list has left the
    // background, so it is cleared here.
    void StateExit_Backgrounded() override { m_mono.BusyMarker->SetActive(false); }

    void StateEntry_Dismissing() override {
        Sweepstakes().PromotionalPlayService().RewardRedeemed.Remove(this, &FVSweepStakesPrizesScreen::OnPrizeRedeemed);
        Sweepstakes().SweepStakesEventProvider().EventRefreshed.Remove(this, &FVSweepStakesPrizesScreen::RefreshRedeemables);
        FVAnimatedArbitratedUI::StateEntry_Dismissing();
    }

    std::string DismissAnimName() const override { return m_isClosingFullFeature ? "" : "Hide"; }

    engine::Routine DismissSequence() override {
        // With the main screen closing, the wait is as long as the curtain takes: at 0.5 s and 0.1
        // s a frame, about five frames. Otherwise it is 0, and the loop lasts as long as the
        // list's own animation.
        float wait = m_isClosingFullFeature ? m_mono.FeatureTransitionAnimator->TryGetDurationOfState("Show") : 0;
        for (; wait > 0 || IsAnimating(); wait -= m_mono.GetEngine().Time().Delta()) co_yield engine::k_nextFrame;
        ClearPrizeEntries();
    }

private:
    SweepStakeService& Sweepstakes() const { return *m_services->sweepStakeService; }
    SweepStakeCompositeEvent& Event() const { return Sweepstakes().SweepStakesEventProvider().CachedCompositeEvent(); }

    void RefreshRedeemables(SweepStakeCompositeEvent& event) {
        // Without the promotion's info the list stays as it is.
        if (!event.TryGetPromoPlayInfo()) return;
        // The player's own sets come first, as they carry balances; the public configurations,
        // which pick the other Init, stand in when there is no player's event.
        if (const auto playersEvent = event.TryGetPromoPlayEvent()) {
            ShowEntries(playersEvent->RedeemableSets.Sets);
        } else {
            ShowEntries(event.TryGetPromoPlayInfo()->CollectionsConfigurations);
        }
    }

    void OnPrizeRedeemed(const std::string&) { RefreshRedeemables(Event()); }

    // Entries that stand are used again, so that a refresh doesn't take a button from under a finger.
    template <class Collections>
    void ShowEntries(const Collections& collections) {
        if (!m_mono.PrizeTemplate) {
            foundation::LogUtils::WarningLog("The prize template is missing, so no prize entry can be created.");
            return;
        }
        // Entries are matched by their place alone. With three entries and four collections, all
        // three go and four are made; with three and three, the old ones are filled again.
        if (collections.size() != m_activePrizeEntries.size()) ClearPrizeEntries();
        for (std::size_t i = 0; i < collections.size(); ++i) {
            if (i == m_activePrizeEntries.size()) CreatePrizeEntry();
            m_activePrizeEntries[i]->Init(collections[i], *m_services->localisationService);
            // ApplyTheme must follow Init, which can turn the frame off.
            if (const auto theme = ThemeOf(Event())) m_activePrizeEntries[i]->ApplyTheme(*theme, static_cast<int>(i));
        }
        engine::RebuildLayout(*m_mono.EntriesParent);
    }

    void CreatePrizeEntry() {
        // The template must hold a SweepStakePrizeMono, as the result is dereferenced at once.
        SweepStakePrizeMono& entry =
            *m_services->stage->Create(*m_mono.PrizeTemplate, m_mono.EntriesParent.Get()).Find<SweepStakePrizeMono>();
        m_activePrizeEntries.Add(&entry);
        RegisterInputs({&*entry.RedemptionButton});
    }

    void ClearPrizeEntries() {
        // The exchange empties the list first, so that m_activePrizeEntries holds no pointer to a
        // destroyed entry.
        for (SweepStakePrizeMono* entry : std::exchange(m_activePrizeEntries, {})) {
            // Done while the button still exists, as DestroyNow takes it away with the entry.
            DeregisterInputs({&*entry->RedemptionButton});
            entry->Object().DestroyNow();
        }
    }

    FMSweepStakesPrizesScreen& m_mono;
    engine::List<SweepStakePrizeMono*> m_activePrizeEntries;
    bool m_isClosingFullFeature = false;
};

std::unique_ptr<framework::FlowView> FMSweepStakesPrizesScreen::CreateFlowView() {
    return std::make_unique<FVSweepStakesPrizesScreen>(*this);
}

static const engine::Registered<FMSweepStakesPrizesScreen> s_prizesScreen;

FSSweepStakesPrizesScreen::FSSweepStakesPrizesScreen(ISweepStakeServicesPackage& services, IBackgroundedStateMessageReceiver& mainScreen,
                                                     std::string launchContext)
    : Screen(services), m_backgroundedStateMessageReceiver(mainScreen), m_launchContext(std::move(launchContext)) {}

void FSSweepStakesPrizesScreen::OnViewProvided() {
    View()->SetLaunchContext(m_launchContext);
    FSSweepStakesBase::OnViewProvided();
}

void FSSweepStakesPrizesScreen::StateEntry_Active() {
    ReportInteraction(analytics::EventInteractionContext::EventPrizesPopup);
    FSSweepStakesBase::StateEntry_Active();
}

void FSSweepStakesPrizesScreen::StateUpdate_Active() {
    if (!IsOnline()) {
        // The first update offline sets the flag and pushes the popup. If the connection is still
        // missing when this state updates again, the flag is already set and the screen pops. An
        // update online resets it.
        if (std::exchange(m_closePending, true)) {
            Stack()->Pop();
        } else {
            Stack()->Push(NewState<presentation::FSNoInternetConnectionPopup>());
        }
        return;
    }
    m_closePending = false;
    if (IsEventOver()) {
        CloseWithParentClose();
        return;
    }
    // Goes through ProcessMessage like a button's text, which pushes the popup.
    if (Sweepstakes().CanShowEndOfEventPopup()) Queue("Ended");
    FSSweepStakesBase::StateUpdate_Active();
}

FSSweepStakesBase::ProcessResult FSSweepStakesPrizesScreen::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (const auto* const redeem = dynamic_cast<const FISweepStakeRedeemButton::FISweepStakeRedeemButtonMessage*>(&message)) {
        ShowCMQOrAttemptPrizeRedeem(redeem->Prize());
    } else if (text == "Close") {
        // "Close" shuts the main screen too, while k_returnToCollection pops just this screen.
        CloseWithParentClose();
    } else if (text == k_returnToCollection) {
        Stack()->Pop();
    } else if (text == "Info") {
        Stack()->Push(NewState<FSSweepStakesInfoPopup>());
    } else if (text == "Ended") {
        Stack()->Push(NewState<FSSweepStakesEventEndedPopup>());
    } else {
        return ProcessResult::OK_Ignored;
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSSweepStakesPrizesScreen::ShowCMQOrAttemptPrizeRedeem(const Redemption& redemption) {
    // Either way the redemption is handed on whole, so that the next state knows the prize.
    if (Sweepstakes().NeedsCanadianMathQuestion()) {
        Stack()->Push(NewState<FSCanadianMathQuestionValidationQuestion>(redemption));
    } else {
        Stack()->Push(NewState<FSRedemptionInteraction>(redemption));
    }
}

void FSSweepStakesPrizesScreen::CloseWithParentClose() {
    // Both settings come before Pop: the view reads the flag when it is dismissed, and the main
    // screen must find the message when it is active again.
    View()->SetIsClosingFullFeature(true);
    m_backgroundedStateMessageReceiver.SetPendingMessage(framework::FIStringCloseMessage::CloseMessage);
    Stack()->Pop();
}

}  // namespace sweepstakes
