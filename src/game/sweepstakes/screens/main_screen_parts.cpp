/*
 * Keeps the smaller parts of the sweepstakes screens in step with the event, the clock and the
 * player. The play button and the timer work out their phase afresh at each Refresh, from the
 * cached event and the current UTC time, so they change only when someone refreshes them. The tabs
 * instead follow the flow states as these attach or come back to the foreground. The tooltip is
 * driven by input and has to be updated regularly, as it may put off its dismissal until an
 * animation has ended.
 */
#include "game/sweepstakes/screens/main_screen_parts.h"

#include "engine/animation/clip.h"
#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/input/input.h"
#include "game/sweepstakes/prizes/prizes_screen.h"
#include "game/sweepstakes/screens/main_screen.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

using framework::FlowInputState;

static const engine::Registered<SweepStakeObserverViewMono> s_observerView;
static const engine::Registered<SweepStakesTabsMono> s_tabs;

// While disabled, both the badge and the count stay as they were. A count of zero hides the badge
// but is still passed on to the base.
void RedeemablesObserverViewController::SetCurrency(std::int64_t count) {
    if (DisableObserver) return;
    m_badge.SetActive(count > 0);
    ObserverViewController::SetCurrency(count);
}

// The first case that fits wins, so their order matters. With a cut-off at 12:00 and a last chance
// at 14:00, a signed-in player without tickets sees the ended panel at 13:00, one with 2 tickets
// sees the cost, and one with an open card is asked to go on, whatever his tickets.
void SweepStakesMainScreenPlayButton::Refresh(const ISweepStakeServicesPackage& services, std::int64_t tickets, bool isCardInProgress) {
    const SweepStakeCompositeEvent& event = services.sweepStakeService->SweepStakesEventProvider().CachedCompositeEvent();
    const engine::DateTime now = services.timeProvider->UtcNow();
    const auto lastChance = event.TryGetLastChanceTime(), cutOff = event.TryGetAmoeCutOffTime();

    if (!services.sweepStakeService->SweepStakeLoginProvider().LoggedIn()) {
        ShowWords("Prompt[SignIn]");
    } else if (!lastChance || now >= *lastChance) {
        // Past the last chance, but with the event still active, button and panel both go, and the
        // timer counts down to the end instead. If the last chance isn't known, the panel shows.
        const bool isRedeemingOnly = lastChance && now > *lastChance && event.IsEventActive(now);
        SetVisibility(false, !isRedeemingOnly);
    } else if (isCardInProgress) {
        // Comes before the check of the tickets, because going on with an open card costs none.
        ShowWords("Prompt[NewProgressDetected_Proceed]");
    } else if (cutOff && *cutOff < now && tickets == 0) {
        SetVisibility(false, true);
    } else if (const auto& playersEvent = event.TryGetPromoPlayEvent()) {
        ShowCost(playersEvent->EntryTokenCost);
    } else {
        ShowWords("Label[Sweepstake_PlayButton]");  // the partner hasn't told yet what a card costs
    }
}

void SweepStakesMainScreenPlayButton::ShowWords(const std::string& key) {
    SetCostVisibility(false);
    // Refresh may come again and again with the same key, so the label is localised only when the
    // key changes.
    if (m_playButtonContinueLabel->LocalisedKey() != key) m_playButtonContinueLabel->LocaliseWithKey(key);
    SetVisibility(true, false);
}

void SweepStakesMainScreenPlayButton::ShowCost(int cost) {
    SetCostVisibility(true);
    m_playButtonCostLabel->SetText(std::to_string(cost));
    SetVisibility(true, false);
}

// The cost, with its prefix and image, and the words share the button: one side is shown exactly
// when the other is hidden.
void SweepStakesMainScreenPlayButton::SetCostVisibility(bool isVisible) {
    m_purchaseButtonImage->Object().SetActive(isVisible);
    m_playButtonPrefixLabel->Object().SetActive(isVisible);
    m_playButtonCostLabel->Object().SetActive(isVisible);
    m_playButtonContinueLabel->Object().SetActive(!isVisible);
}

// The two flags are independent: both are false while prizes can only be redeemed.
void SweepStakesMainScreenPlayButton::SetVisibility(bool showsButton, bool showsEndedPanel) {
    m_eventEndedPanel->SetActive(showsEndedPanel);
    m_purchaseButton->SetLocalState(showsButton ? FlowInputState::Interactive : FlowInputState::Grey);
    // Leaves before the animation is reset, as otherwise each refresh would cut short an
    // insufficient-balance animation that is still playing.
    if (showsButton == m_purchaseButton->Object().IsActive()) return;
    m_purchaseButton->Object().SetActive(showsButton);
    // Puts the button back to the first frame, in case it was hidden halfway through the
    // animation.
    if (m_insufficientBalanceAnimation) m_insufficientBalanceAnimation->Sample(m_insufficientBalanceAnimation->DefaultClip(), 0);
}

void SweepStakesMainScreenPlayButton::PlayInsufficientBalanceAnimation() {
    if (m_insufficientBalanceAnimation) m_insufficientBalanceAnimation->Play();
}

void SweepStakesMainScreenPlayButton::SetRaycastBlockingButtonRaycastTarget(bool catchesTaps) {
    m_purchaseButtonRaycastBlockingImage->SetRaycastTarget(catchesTaps);
}

void SweepStakesMainScreenPlayButton::Describe(engine::Fields& f) {
    f("PrefixLabel", m_playButtonPrefixLabel)("CostLabel", m_playButtonCostLabel)("ContinueLabel", m_playButtonContinueLabel);
    f("PurchaseButton", m_purchaseButton)("PurchaseButtonImage", m_purchaseButtonImage);
    f("RaycastBlockingImage", m_purchaseButtonRaycastBlockingImage)("EventEndedPanel", m_eventEndedPanel);
    f("InsufficientBalanceAnimation", m_insufficientBalanceAnimation);
}

// At most one of the three panels is shown. With a cut-off at 10:00, a last chance at 12:00 and an
// end at 15:00, the standard panel shows 30 minutes at 9:30, the grace panel 2 hours at 10:00, and
// the ended panel 3 hours at 12:00, the last for signed-in players only.
void SweepStakesMainScreenTimer::Refresh(const ISweepStakeServicesPackage& services) const {
    const SweepStakeCompositeEvent& event = services.sweepStakeService->SweepStakesEventProvider().CachedCompositeEvent();
    const presentation::GameLocalisationService& texts = *services.localisationService;
    const engine::DateTime now = services.timeProvider->UtcNow();
    const auto show = [&](bool isShown, engine::SceneObject& panel, engine::Label& label, std::optional<engine::DateTime> end) {
        panel.SetActive(isShown);
        if (!isShown) return;
        // Reads the end without a check, so a caller may pass true only when that time is known.
        label.SetText(texts.LocaliseTimeSpan(*end - now, foundation::TimeLocalisationManager::TimeFormatType::ShortVariable) + " " +
                      texts.GetLocalisedTextFromKey(m_timeRemainingPostFix));
    };
    // An empty optional never compares greater than a time, so an unknown cut-off counts as not
    // open, and the same holds for the last chance below.
    const bool isOpen = event.TryGetAmoeCutOffTime() > now;
    const bool isLastChance = !isOpen && event.TryGetLastChanceTime() > now;
    const bool isRedeemingOnly =
        !isOpen && !isLastChance && event.TryGetEndTime() && services.sweepStakeService->SweepStakeLoginProvider().LoggedIn();
    // All three calls are made each time, so that the panel of the phase before is switched off.
    show(isOpen, *m_standardTimePanel, *m_standardTimeLabel, event.TryGetAmoeCutOffTime());
    show(isLastChance, *m_graceTimePanel, *m_graceTimeLabel, event.TryGetLastChanceTime());
    show(isRedeemingOnly, *m_endedPanel, *m_grace2TimeLabel, event.TryGetEndTime());
}

void SweepStakesMainScreenTimer::Describe(engine::Fields& f) {
    f("TimeRemainingPostFix", m_timeRemainingPostFix);
    f("StandardTimeLabel", m_standardTimeLabel)("GraceTimeLabel", m_graceTimeLabel)("Grace2TimeLabel", m_grace2TimeLabel);
    f("StandardTimePanel", m_standardTimePanel)("GraceTimePanel", m_graceTimePanel)("EndedPanel", m_endedPanel);
}

// Sets both tabs outright, so it can be called again for the tab that is already shown. The open
// tab's button is made unresponsive, which keeps a tap from opening the same screen once more.
void SweepStakesTabsMono::ShowTab(SweepStakesTabsEnum tab) {
    const bool isPrizes = tab == SweepStakesTabsEnum::Prizes;
    m_prizesTab->SkipToStateEnd(isPrizes ? "On" : "Off");
    m_collectionsTab->SkipToStateEnd(isPrizes ? "Off" : "On");
    m_prizesTabFIButton->SetLocalState(isPrizes ? FlowInputState::Unresponsive : FlowInputState::Interactive);
    m_collectionsTabFIButton->SetLocalState(isPrizes ? FlowInputState::Interactive : FlowInputState::Unresponsive);
}

void SweepStakesTabsMono::Describe(engine::Fields& f) {
    f("CollectionsTab", m_collectionsTab)("PrizesTab", m_prizesTab);
    f("CollectionsTabFIButton", m_collectionsTabFIButton)("PrizesTabFIButton", m_prizesTabFIButton);
}

SweepStakeTabsController::SweepStakeTabsController(presentation::FlowSpyRepeater& flowSpy, SweepStakesTabsMono& tabs) : m_tabs(tabs) {
    flowSpy.FlowStateFSMChangedEvent.Add(this, &SweepStakeTabsController::OnFlowStateChanged);
    // Gives the tabs a defined state until the first change of a flow state is reported.
    tabs.ShowTab(SweepStakesTabsEnum::Collection);
}

void SweepStakeTabsController::OnFlowStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum newState) {
    // Acts just when a state arrives or returns; the rest of its life doesn't move the tabs.
    if (newState != framework::FlowStateFSMStateEnum::Attaching && newState != framework::FlowStateFSMStateEnum::Foregrounding) return;
    // A main screen with a close message pending comes to the foreground merely to leave, so the
    // tabs stay put rather than flip to the collection on the way out. Popups match neither cast
    // and leave the tabs alone, too.
    if (const auto* const main = dynamic_cast<FSSweepStakesMainScreen*>(&state); main && !main->IsAboutToClose()) {
        m_tabs.ShowTab(SweepStakesTabsEnum::Collection);
    } else if (dynamic_cast<FSSweepStakesPrizesScreen*>(&state)) {
        m_tabs.ShowTab(SweepStakesTabsEnum::Prizes);
    }
}

void SweepStakePrizesScreenToolTip::Update(const engine::Input& input) {
    // A tap during a running animation is remembered here and acted on in a later update, once
    // that animation has ended.
    if (input.DidPrimaryGoDown() && m_canvasGroup->Alpha() > 0) m_dismissPending = true;
    if (!m_dismissPending || m_animation->IsPlaying()) return;
    m_dismissPending = false;
    // Checks the alpha again, since the tooltip may have vanished while the tap was waiting; then
    // the tap is simply dropped.
    if (m_canvasGroup->Alpha() > 0) m_animation->GoToState("Dismiss");
}

void SweepStakePrizesScreenToolTip::Describe(engine::Fields& f) { f("CanvasGroup", m_canvasGroup)("Animation", m_animation); }

}  // namespace sweepstakes
