#pragma once

#include "match3/dynamics/moves/move_options.h"

namespace match3 {

class IGrid;

// Evaluates the pending moves, over as many frames as that takes. A move that proves invalid is in neither list: it asks for
// another evaluation when something changes that it depends on.
class GridMoveOptions : public IGridMoveOptions {
public:
    explicit GridMoveOptions(IGrid& grid) : m_grid(grid) {}

    std::string ProfilableName() const override { return "GridMoveOptions"; }
    Maybe<const IProfilable> ProfilableParent() const override;

    bool TryAddMoveOption(IMoveOption& option) override;
    bool TryRemoveMoveOption(IMoveOption& option) override;
    void TryReevaluateMoveOption(IMoveOption& option) override;

    void EvaluateMoves(int maxMovesToEvaluate, std::int64_t tickBudget) override;
    bool EvaluationsPending() const override { return !m_pendingMoves.empty(); }
    bool ValidMovesReported() const override { return !m_validMoves.empty(); }
    bool NoMovesAvailable() const override { return !EvaluationsPending() && !ValidMovesReported(); }
    std::vector<IMoveOption*> ListValidMoveOptions() const override { return m_validMoves; }

private:
    IGrid& m_grid;
    std::vector<IMoveOption*> m_pendingMoves;
    std::size_t m_nextMoveToEvaluate = 0;  // an index of m_pendingMoves; the moves before it have been evaluated
    std::vector<IMoveOption*> m_validMoves;
};

}  // namespace match3
