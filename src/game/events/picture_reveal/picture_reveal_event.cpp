/*
 * Runs the picture reveal event from loading to its end. The payload is checked first, then the
 * rewards and reveal modules are made from it, and a step rule feeds the number of completed
 * pictures to the goals. The states decide when waiting tokens are taken, when the last chance is
 * announced and when the event is over. Progress lies in the save data, which the rule and the
 * reveal module reach through callbacks.
 */
#include "game/events/picture_reveal/picture_reveal_event.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"

namespace events {

PictureRevealEvent::PictureRevealEvent(EventService& eventService, const LevelEventServices& game, WorldSceneEventStateBuilder introduction,
                                       GameInventoryEventCurrencyHandler inventoryCurrencyHandler)
    : TokenEvent(EventName, k_progressCollectibleId, eventService, game, std::move(introduction)),
      m_gameInventoryEventCurrencyHandler(std::move(inventoryCurrencyHandler)) {}

// Data may arrive before the modules are registered; then there is nothing to refresh. The rewards
// module is reinitialised last, so that it works with the goals as MakeSequential left them.
void PictureRevealEvent::OnDataUpdated() {
    TokenEvent::OnDataUpdated();
    if (!m_rewardsModule) return;
    MakeSequential();
    m_rewardsModule->Reinitialise();
}

// A refusal is only logged: the event goes on with its goals as they were.
void PictureRevealEvent::MakeSequential() {
    if (Progress().TryEnableSequentialGoalsAndRewards(/*goalsAndRewardsShouldMatch*/ true)) return;
    foundation::LogUtils::WarningLog("Picture Reveal Event " + GetName() + " could not be sequentialized for performance");
}

// All pictures are checked before a module is added, so bad data stops the registration before any
// module can use it.
void PictureRevealEvent::RegisterModules() {
    m_eventPayload = CustomPayloadTo<PictureRevealEventPayload>();
    if (m_eventPayload.Pictures.empty()) throw engine::DataError("A picture reveal needs a picture.");
    for (const PictureRevealPictureData& picture : m_eventPayload.Pictures) {
        picture.Validate();
        // A price of 0 is allowed and makes a free cover. One negative price, as in 0, 5, -1,
        // rejects the whole payload.
        if (std::ranges::any_of(picture.RevealCosts, [](int cost) { return cost < 0; }))
            throw engine::DataError("A cover can't pay tokens.");
    }

    m_rewardsModule = AddModule<events::PictureRevealRewardsModule>(Rewards());
    // The save data is passed as a function that returns a reference, so the module gets the
    // current data with each call and its changes land in the event's own.
    m_revealModule = AddModule<events::PictureRevealModule>(m_eventPayload, [this]() -> auto& { return GetSaveData(); }, *this);
    TokenEvent::RegisterModules();
}

// The count is read when the rule asks for it, not when it is registered.
void PictureRevealEvent::RegisterRuleFunctions() {
    AddStepRule(k_pictureCompleteFormulaName, events::PictureRevealRewardsModule::k_ruleType,
                [this] { return GetSaveData().CompletedPictures; });
}

void PictureRevealEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    // A player with nothing else left may still have a free cover to open, and that keeps the
    // event from going straight from loading to terminated.
    const auto isOver = [this] { return HasNothingLeft() && !HasFreeCoverLeft(); };
    AddInitialState(Ids::LoadingStateId, Loading,
                    {{Ids::TerminatedStateId, isOver}, {Ids::ActiveStateId, [this] { return CanStartEvent(); }}});
    // The event takes the tokens that wait in the inventory when it becomes active. Not sooner, as the next run may be listed
    // already, and made before this one. Nor when it is over: it goes through this state again at every start, and tokens that have
    // come since wait for the next event.
    const auto takeWaitingTokens = [this] {
        if (TakesWaitingTokens()) m_gameInventoryEventCurrencyHandler.ConsumeEventCurrencyFromGameInventory(*this);
    };
    AddState(Ids::ActiveStateId, Active, {{Ids::EndingStateId, [this] { return IsDefaultEventEnded(); }}}, {.onEnter = takeWaitingTokens});
    // The last chance is announced once on entry, while MakeWay runs with each update until the
    // event can terminate.
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return CanTerminate(); }}},
             {.onEnter = [this] { AddLastChanceNotificationIfRequired(); }, .onUpdate = [this] { MakeWay(); }});
    AddState(Ids::TerminatedStateId, Terminated, {}, {.onEnter = [this] { OnEventTerminated(); }});
}

// Free covers count only once the inbox entry of the active state is consumed. Before that, a free
// cover alone doesn't keep the event alive.
bool PictureRevealEvent::HasFreeCoverLeft() const {
    const bool isIntroduced = Inbox().IsConsumed(DefaultEventStates::ActiveStateId);
    return isIntroduced && m_revealModule->CanAnyCoverBeRevealedForCurrentPicture();
}

void PictureRevealEvent::AddLastChanceNotificationIfRequired() {
    if (!HasCompleted()) AddLastChanceNotification();
}

// Falls back to a proxy that the event itself holds, so callers get a valid reference and needn't
// check for null.
const PictureRevealEventComponentProxy& PictureRevealEvent::ComponentProxyEvent() const {
    const auto proxy = GetComponentProxyByType<PictureRevealEventComponentProxy>();
    return proxy ? *proxy : m_proxyWithoutView;
}

// Both go together: the revealed covers belong to the current picture, and left behind they would
// lie open on the first picture of the next run.
void PictureRevealEvent::ResetExtraSaveData() {
    GetSaveData().CompletedPictures = 0;
    GetSaveData().CurrentCoversRevealed.Clear();
}

}  // namespace events
