#pragma once

#include "rules/board/actions/board_action_service.h"

namespace world {

// Attaches the scene's board to the BoardActionService, which decides dice and cards and outlives the scene; detaches it when the
// scene ends.
class WorldSceneBiasingManager {
public:
    WorldSceneBiasingManager(board::BoardActionService& boardActionService,
                             board::TileInteractionListenerService& tileInteractionListenerService, const board::BoardService& boardService,
                             const board::FreeParkingService& freeParkingService)
        : m_boardActionService(boardActionService),
          m_tileInteractionListenerService(tileInteractionListenerService),
          m_boardService(boardService),
          m_freeParkingService(freeParkingService) {}

    void Initialise() const {
        m_boardActionService.InitialiseTileInteraction(m_tileInteractionListenerService);
        m_boardActionService.SetFreeParkingService(m_freeParkingService);
        m_boardActionService.SetBoardService(m_boardService);
    }

    void Release() const {
        m_boardActionService.ReleaseTileInteraction();
        m_boardActionService.SetFreeParkingService(nullptr);
        m_boardActionService.SetBoardService(nullptr);
    }

private:
    board::BoardActionService& m_boardActionService;
    board::TileInteractionListenerService& m_tileInteractionListenerService;
    const board::BoardService& m_boardService;
    const board::FreeParkingService& m_freeParkingService;
};

}  // namespace world
