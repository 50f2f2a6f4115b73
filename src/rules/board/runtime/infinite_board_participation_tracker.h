#pragma once

#include "engine/base/living.h"
#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"

namespace events {
class IGameBrisaEventService;
}

namespace board {

class BoardService;

// Keeps the player on the end-of-content board while its event runs, and for good when no other board is left. An event that
// begins or ends during a turn waits for the turn's end.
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
