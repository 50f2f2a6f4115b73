/*
 * Passes each new count of a finite tracker to the adapter, with an extra notice at exactly 0; an
 * unlimited tracker ignores the number.
 */
#include "match3/core/session/moves_tracker.h"

#include "match3/core/session/session_adapter.h"

namespace match3 {

void FiniteMovesTracker::SetMovesRemaining(int moves) {
    m_moves = moves;
    m_adapter.MovesChanged(moves);
    if (m_moves == 0) m_adapter.NotifyNoMovesRemaining();
}

void InfiniteMovesTracker::SetMovesRemaining(int) { m_adapter.NotifyInfiniteMoves(); }

}  // namespace match3
