#pragma once

#include "engine/base/living.h"
#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"

namespace events {
class IGameBrisaEventService;
}

namespace board {

class BoardService;

// Keeps the player on the end-of-content board while its event runs, as long as his own board isn't there, and for good once all others
// are done. An event that begins or ends during a turn waits for the turn's end, when the idle board has it looked at again.
class InfiniteBoardParticipationTracker : public engine::Living {
public:
    InfiniteBoardParticipationTracker(events::IGameBrisaEventService& eventService, account::GameAccountProvider& gameAccountService);

    void Init(const BoardService& boardService) { m_boardService = boardService; }
    void RefreshParticipationState();
    void Release();

private:
    void OnEventsChanged();

    events::IGameBrisaEventService& m_eventService;
    account::GameAccountProvider& m_gameAccountService;
    engine::Maybe<const BoardService> m_boardService;
};

}  // namespace board
