#include "game/events/board_collection/board_collection_event.h"

#include "engine/data/fields.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/events/event_items.h"

namespace events {

BoardCollectionEvent::BoardCollectionEvent(EventService& eventService, const LevelEventServices& game,
                                           WorldSceneEventStateBuilder introduction, WorldSceneEventStateBuilder conclusion,
                                           engine::Random& random)
    : LevelEvent(EventName, eventService, game, std::move(introduction)),
      m_conclusionFlowStateBuilder(std::move(conclusion)),
      m_random(random) {
    m_game.matchGameManager.OnMatchStartEvent.Add(this, &BoardCollectionEvent::ConcludeIfNothingToClaim);
}

void BoardCollectionEvent::OnDataUpdated() {
    if (m_progressRewardsModule) m_progressRewardsModule->ReinitialiseProgressRewards();
}

void BoardCollectionEvent::RegisterModules() {
    m_eventPayload = CustomPayloadTo<BoardCollectionEventPayload>();
    if (m_eventPayload.GroupsOfTileIndices.empty()) throw engine::DataError("A board collection needs groups of tiles.");
    m_progressRewardsModule = AddModule<events::ProgressRewardsModule>(Rewards());
    m_tileIndexAssigner.emplace([this]() -> auto& { return SaveData(); }, m_eventPayload, m_random);
    LevelEvent::RegisterModules();
}

void BoardCollectionEvent::RegisterRuleFunctions() {
    Rules().AddProgressEvaluator(RuleFunctions::ConstantFunctionType, Id(), [this] { return GetTotalProgress(); });
}

void BoardCollectionEvent::DeregisterRuleFunctions() { Rules().RemoveProgressEvaluator(RuleFunctions::ConstantFunctionType, Id()); }

void BoardCollectionEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    const auto posting = [this](const char* type) { return [this, type] { Inbox().AddNotification(NotificationBuilder(type, type)); }; };
    // Makes way for the next event of this kind: one without anything to claim no longer waits for the player to see its end.
    const auto makeWay = [this] {
        if (UniqueEventChecker::IsTimeForNext(*this)) ConcludeIfNothingToClaim();
    };
    AddInitialState(Ids::LoadingStateId, Loading,
                    {{Ids::TerminatedStateId, [this] { return CanTerminateFromLoadingState(); }},
                     {Ids::ActiveStateId, [this] { return IsEventActive(); }}});
    const auto begin = [this, drawTiles = posting(k_shouldGenerateTileIndices)] {
        // A player who has seen the end goes on when the studio has added a goal, and comes to an end again.
        if (!IsOver()) Inbox().Forget(Notification::BuiltInTypes::EventEnding);
        drawTiles();
    };
    AddState(Ids::ActiveStateId, Active, {{Ids::EndingStateId, [this] { return IsEventEnded(); }}}, {.onEnter = begin});
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return IsEventTerminated(); }}},
             {.onEnter = posting(Notification::BuiltInTypes::EventEnding), .onUpdate = makeWay});
    AddState(Ids::TerminatedStateId, Terminated, {}, {.onEnter = [this] { OnEventTerminated(); }});
}

bool BoardCollectionEvent::IsBoardReady() const { return BoardService() && BoardService()->Ready(); }

bool BoardCollectionEvent::IsEventActive() const {
    return IsDefaultEventStarted() && ReachedLevelForActive() && EndOfBoardsPass() && IsAloneOfItsKind() && !HasPassed();
}

// Whether the event may begin on the player's board. It doesn't begin on the last board, as his rolls may run out there before it
// has paid anything; but an event that he already has tokens of goes on there.
bool BoardCollectionEvent::EndOfBoardsPass() const {
    return IsBoardReady() && (!BoardService()->IsOnLastBoard() || GetTotalProgress() != 0);
}

bool BoardCollectionEvent::IsMoveInProgress() const { return IsBoardReady() && BoardService()->PlayerMoveInProgress; }

bool BoardCollectionEvent::HasPassed() const {
    return IsOver() && !IsConclusionPending() && GetTotalPendingProgress() == 0 && GetClaimableRewards() == 0;
}

bool BoardCollectionEvent::CanTerminateFromLoadingState() const {
    return m_game.gameData.IsAccountAvailable() && HasPassed() && !IsMoveInProgress();
}

void BoardCollectionEvent::ConcludeIfNothingToClaim() {
    if (CanShowEndPopup()) MarkEventAsConcluded();
}

const BoardCollectionEventComponentProxy& BoardCollectionEvent::ComponentProxyEvent() const {
    const auto proxy = GetComponentProxyByType<BoardCollectionEventComponentProxy>();
    return proxy ? *proxy : m_proxyWithoutView;
}

EventCurrencyItem BoardCollectionEvent::GetEventCurrencyItem() {
    return {*this, k_progressCollectibleId, ComponentProxyEvent().TokensPerTile()};
}

// Credits the tokens of one tile. The goals are updated at once, as the medallion asks for the claimable rewards before the next
// update may come.
void BoardCollectionEvent::CollectProgressForToken() {
    CollectItemById(k_progressCollectibleId, ComponentProxyEvent().TokensPerTile());
    Progress().Update();
}

bool BoardCollectionEvent::CanShowStartPopup() const {
    const auto first = m_progressRewardsModule->TryGetRewardByIndex(0);
    return !first || GetTotalProgress() < first->Target;
}

}  // namespace events
