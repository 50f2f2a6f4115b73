/*
 * Runs the dig's main popup and its info popup. Taps and buttons reach the main popup as flow
 * messages; a tap on a cover is checked against the rules, paid for, shown by the view and then
 * saved. The info popup and the reward pouch are pushed on top of it. Both popups share a base
 * that reports to analytics with the context given at construction.
 */
#include "game/events/dig/minigame_dig_popups.h"

#include "engine/data/fields.h"
#include "game/events/dig/minigame_dig_covers.h"
#include "game/events/dig/minigame_dig_main_popup_view.h"
#include "game/events/dig/minigame_dig_reveal_element.h"
#include "game/events/ui/reward_granting.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/world/city/city_manager_service.h"
#include "kit/framework/scenes/shared_states.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/event_signals.h"
#include "rules/framework/game_message_service.h"

namespace events {

namespace {

// Reports the screen to analytics when it opens, and not when it closes.
class MinigameDigMainPopupFlowStateAnalyticsSignalBuilder : public analytics::FlowStateAnalyticsSignalBuilder {
public:
    using FlowStateAnalyticsSignalBuilder::FlowStateAnalyticsSignalBuilder;

    // Sends on entry what the base would send on exit. OnExited is empty so that the same report
    // does not go out twice.
    void OnEntered() override { FlowStateAnalyticsSignalBuilder::OnExited(); }
    void OnExited() override {}
};

class FVMinigameDigInfoPopup : public FVHowToPlayPopup<MinigameDigEvent> {
public:
    using FVHowToPlayPopup::FVHowToPlayPopup;

protected:
    std::string Title() const override { return m_event->ComponentProxyEvent().TitleHowToPlay(); }
};

}  // namespace

// Brings its own view, which differs from the general how-to-play view in taking its title from
// the event.
class FMMinigameDigInfoPopup : public FMHowToPlayPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/MINIGAMEDIGEVENT/MinigameDigEventInfoPopup.prefab";

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVMinigameDigInfoPopup>(*this); }
};

static const engine::Registered<FMMinigameDigInfoPopup> s_digInfoPopup;

// The stage is reported counting from 1: with two stages completed, the player is on stage 3.
void FSMinigameDigPopup::FireInteraction(std::string outcome) {
    m_services.signalProvider->Fire(analytics::EventInteractionSignal{m_closingContext, analytics::GameEventType::MinigameDigEvent,
                                                                      m_event->GetNumStages(), m_event->GetCompletedStages() + 1,
                                                                      std::move(outcome)});
}

// Runs when another screen covers this one, as when the main popup pushes the info popup. The
// report carries no outcome, unlike the one for a cleared tile.
void FSMinigameDigPopup::StateEntry_Backgrounding() {
    FireInteraction();
    FSTitledEventPopup::StateEntry_Backgrounding();
}

void FSMinigameDigPopup::StateEntry_Detaching() {
    FireInteraction();
    FSTitledEventPopup::StateEntry_Detaching();
}

FSMinigameDigMainPopup::FSMinigameDigMainPopup(world::WorldSceneServices& services, MinigameDigEvent& minigameDigEvent)
    : Screen(services, minigameDigEvent, analytics::EventInteractionContext::EventMainPopup) {}

std::unique_ptr<analytics::FlowStateAnalyticsSignalBuilder> FSMinigameDigMainPopup::CreateAnalyticsSignalBuilder(
    framework::SignalService& signals) {
    return std::make_unique<MinigameDigMainPopupFlowStateAnalyticsSignalBuilder>(signals, AnalyticsFlowStateName(), AnalyticsContext());
}

void FSMinigameDigMainPopup::StateEntry_Attaching() {
    FSMinigameDigPopup::StateEntry_Attaching();
    TakeLastChance();
}

void FSMinigameDigMainPopup::StateUpdate_Active() {
    TakeLastChance();
    FSMinigameDigPopup::StateUpdate_Active();
}

void FSMinigameDigMainPopup::TakeLastChance() {
    // The event is asked first, so its last chance begins even when nothing can be dug. The label
    // also needs a token in hand and a cover left in the current stage.
    if (m_event->TryBeginLastChance() && m_event->MinigameDigRevealModule().CanAnyCoverBeRevealedForCurrentStage()) {
        View()->Board().ShowLastChanceLabel();
    }
}

void FSMinigameDigMainPopup::StateEntry_Attached() {
    FSMinigameDigPopup::StateEntry_Attached();
    // Must be matched by the call in StateEntry_Detaching, or the city would stay hidden after the
    // popup has gone.
    m_services.cityManagerService->SetCityVisibility(false);
}

void FSMinigameDigMainPopup::StateEntry_Detaching() {
    m_services.cityManagerService->SetCityVisibility(true);
    FSMinigameDigPopup::StateEntry_Detaching();
}

FSMinigameDigMainPopup::ProcessResult FSMinigameDigMainPopup::ProcessMessage(const IFlowMessage& message) {
    // Recognised by type rather than by text, because the message carries the index of the cover.
    if (const auto* const tap = dynamic_cast<const FIMinigameDigCover::MinigameDigRevealMessage*>(&message)) {
        HandleCoverRemovalAtIndex(tap->Index);
        return ProcessResult::OK_Actioned;
    }
    if (message.AsString() == "Close") {
        m_services.gameMessageService->ReceiveMinigameDigHideCloseMessage();
        Stack()->Pop();
    } else if (message.AsString() == "Info") {
        Stack()->Push(NewState<FSMinigameDigInfoPopup>(*m_event));
    } else if (message.AsString() == framework::PendingRewardCeremonyFlowMessage::FlowMessage->AsString()) {
        // The items come from the view, which keeps them as they were given when the stage was
        // completed.
        ShowPouchOfCompletedStage();
    } else {
        // Whatever is not handled here is left to the base, whose result is passed on unchanged.
        return FSMinigameDigPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

// The order of steps matters: ignore useless taps, pay, report, show, save. Without a token the
// player gets a message and nothing changes.
void FSMinigameDigMainPopup::HandleCoverRemovalAtIndex(int index) {
    MinigameDigRevealModule& rules = m_event->MinigameDigRevealModule();
    // Once every piece is found, the covers that remain must not cost tokens. This also keeps
    // covers that are already gone away from TrySpendCurrencyToRevealCover, which logs an error
    // for them.
    if (rules.IsCoverRevealedForCurrentStage(index) || View()->Board().IsPuzzleRevealed()) return;
    if (!rules.TrySpendCurrencyToRevealCover(rules.CurrentStageIndex(), index)) return View()->ShowNotEnoughCurrencyMessage();
    // Reported before the view acts, since hiding the cover may complete the stage. A tile cleared
    // on stage 3 would otherwise be reported as stage 4.
    FireInteraction(analytics::EventPopupOutcomes::TileCleared);
    View()->HideCoverAtIndex(index);
    // Saved last, so that the spent token, the cover and the reward of a stage completed by this
    // tap are stored together.
    m_services.accountService->Account().SaveOnDevice();
}

void FSMinigameDigMainPopup::ShowPouchOfCompletedStage() {
    auto ceremony = RewardGranting::TryCreatePouchCeremony(View()->CompletedStageItems(), m_services,
                                                           account::RewardHandlingContext::MinigameDigEventRewardContext);
    // There may be no ceremony to show, and then the popup simply stays in front.
    if (!ceremony) return;
    ceremony->WillSkipInventoryStreamCeremony(true).WillOverrideRootCanvasSortOrder(RewardGranting::k_topmostSortOrder);
    if (m_event->HasCompleted()) ceremony->UsingRewardCeremonyStyle(rewards::RewardCeremonyStyles::GrandPrize);
    Stack()->Push(ceremony->Build());
}

void FSMinigameDigMainPopup::DebugCompleteStage() {
    const MinigameDigRevealElement& board = View()->Board();
    // The board is asked again before each cover, because the one that frees the last piece
    // completes the stage. Any cover added after that would be counted in the next stage.
    for (int i = 0; i < board.CoversGrid().ActiveCoverCount() && !board.IsPuzzleRevealed(); ++i) {
        // Adds the cover without paying. Those already gone are skipped: with 0 and 1 dug, the
        // first one hidden is 2.
        if (m_event->MinigameDigRevealModule().TryAddToCurrentCoversRevealed(i)) View()->HideCoverAtIndex(i);
    }
}

FSMinigameDigInfoPopup::FSMinigameDigInfoPopup(world::WorldSceneServices& services, MinigameDigEvent& minigameDigEvent)
    : Screen(services, minigameDigEvent, analytics::EventInteractionContext::EventInfoPopup) {}

}  // namespace events
