#include "rules/board/runtime/infinite_board_participation_tracker.h"

#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/board/current_board_info_provider.h"
#include "rules/board/runtime/board_service.h"
#include "rules/events/end_of_content_event.h"
#include "services/events/event.h"
#include "services/events/event_service.h"

namespace board {

// Whether the season is listed but hasn't started. The next one may be in the calendar before the last one has left it.
static bool IsOnlyListed(const events::IEvent& season) {
    const auto* const event = dynamic_cast<const events::Event*>(&season);
    return event && event->Service().Setup().timeService.IsCertain() && event->UtcNow() < event->StartTime();
}

InfiniteBoardParticipationTracker::InfiniteBoardParticipationTracker(events::IGameBrisaEventService& eventService,
                                                                     account::GameAccountProvider& gameAccountService)
    : m_eventService(eventService), m_gameAccountService(gameAccountService) {
    m_eventService.OnRefreshedEvents.Add(this, &InfiniteBoardParticipationTracker::OnEventsChanged);
    m_eventService.OnSaveDataChanged.Add(this, &InfiniteBoardParticipationTracker::OnEventsChanged);
}

void InfiniteBoardParticipationTracker::Release() {
    m_eventService.OnRefreshedEvents.Remove(this, &InfiniteBoardParticipationTracker::OnEventsChanged);
    m_eventService.OnSaveDataChanged.Remove(this, &InfiniteBoardParticipationTracker::OnEventsChanged);
}

void InfiniteBoardParticipationTracker::OnEventsChanged() {
    if (!m_boardService->PlayerMoveInProgress) RefreshParticipationState();
}

void InfiniteBoardParticipationTracker::RefreshParticipationState() {
    using enum events::EventStateCategory;
    if (!m_gameAccountService.ActiveAccount()) return;
    account::GameAccountBoard& board = m_gameAccountService.Account().Board();
    const CurrentBoardInfoProvider& boards = m_boardService->CurrentBoardInfoProvider();
    const bool isCityThere = static_cast<bool>(boards.RegularBoardInfo());
    if (!isCityThere || m_boardService->AreAllBoardsDone()) return board.SetEndOfContentBoardActive(true);
    // The same question decides which board is shown. It is asked before the events are looked at, as a season that the player has
    // joined may not have found its state yet.
    if (boards.IsPlayerParticipatingInEndOfContent()) return board.SetEndOfContentBoardActive(true);
    if (!m_eventService.HasCalendar()) return;

    bool areAllOver = true;
    for (const events::IEvent* event : m_eventService.GetAllEvents()) {
        const auto* const season = dynamic_cast<const events::IEndOfContentEvent*>(event);
        // A season counts only for players without levels left, and for those who had joined it before new levels came.
        if (!season || (boards.HasPlayerLevelsLeft() && !season->PlayerParticipating())) continue;
        const events::EventStateCategory state = season->StateCategory();
        if (state == Active || state == Ending) return board.SetEndOfContentBoardActive(true);
        areAllOver = areAllOver && (state == Terminated || IsOnlyListed(*season));
    }
    if (areAllOver) board.SetEndOfContentBoardActive(false);
}

}  // namespace board
