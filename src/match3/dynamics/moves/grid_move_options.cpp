#include "match3/dynamics/moves/grid_move_options.h"

#include <algorithm>

#include "match3/core/grid/grid.h"

namespace match3 {

using Status = MoveOptionStatusEnum;

Maybe<const IProfilable> GridMoveOptions::ProfilableParent() const { return m_grid; }

bool GridMoveOptions::TryAddMoveOption(IMoveOption& option) {
    if (option.GridMoveOptions()) return false;
    option.SetGridMoveOptions(*this);
    if (option.Status() == Status::PendingEvaluation) m_pendingMoves.push_back(&option);
    if (option.Status() == Status::EvaluatedValid) m_validMoves.push_back(&option);
    return true;
}

bool GridMoveOptions::TryRemoveMoveOption(IMoveOption& option) {
    if (option.GridMoveOptions().Get() != this) return false;
    option.SetGridMoveOptions({});
    if (option.Status() == Status::EvaluatedValid) std::erase(m_validMoves, &option);
    if (option.Status() == Status::PendingEvaluation) {
        const auto waiting = m_pendingMoves.begin() + static_cast<std::ptrdiff_t>(m_nextMoveToEvaluate);
        m_pendingMoves.erase(std::remove(waiting, m_pendingMoves.end(), &option), m_pendingMoves.end());
    }
    return true;
}

void GridMoveOptions::TryReevaluateMoveOption(IMoveOption& option) {
    if (option.Status() == Status::EvaluatedValid) std::erase(m_validMoves, &option);
    m_pendingMoves.push_back(&option);
}

void GridMoveOptions::EvaluateMoves(int maxMovesToEvaluate, std::int64_t tickBudget) {
    const std::int64_t start = m_grid.Match().SystemTicks();
    for (int evaluated = 0; m_nextMoveToEvaluate < m_pendingMoves.size();) {
        IMoveOption& option = *m_pendingMoves[m_nextMoveToEvaluate++];
        option.TryEvaluateMove();
        if (option.Status() == Status::EvaluatedValid) m_validMoves.push_back(&option);
        if (++evaluated >= maxMovesToEvaluate) break;
        if (tickBudget >= 0 && m_grid.Match().SystemTicks() - start >= tickBudget) break;
    }
    if (m_nextMoveToEvaluate < m_pendingMoves.size()) return;
    m_pendingMoves.clear();
    m_nextMoveToEvaluate = 0;
}

}  // namespace match3
