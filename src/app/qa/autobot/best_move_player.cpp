#include "app/qa/autobot/best_move_player.h"

#include "app/qa/autobot/autobot_settings.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session.h"
#include "match3/core/session/session_input.h"
#include "match3/dynamics/moves/move_options.h"

namespace qa {

std::optional<MoveOptionForecast> BestMovePlayer::TryPlayMove(match3::IMatchGameSession& session) {
    const std::vector<match3::IMoveOption*> moves = TryGetValidMoves(session);
    if (moves.empty()) return std::nullopt;
    match3::IMoveOption& move = *m_moveOptionForecaster.GetMoveOptionWithHighestScoringForecast(session, session.Grid(), moves);
    m_executedMoves.Add(&move);
    session.Input().TryAddExternalCommand(move.CreateCommand());
    return m_moveOptionForecaster.LastSelectedForecast();
}

// The possible moves without those that this player has made already. Moves live as long as their level, so the list of made moves
// is cleared with a new one.
std::vector<match3::IMoveOption*> BestMovePlayer::TryGetValidMoves(match3::IMatchGameSession& session) {
    if (m_session != &session) m_executedMoves.Clear();
    m_session = session;
    match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
    if (options.EvaluationsPending()) return {};
    if (options.NoMovesAvailable()) {
        options.EvaluateMoves(m_settings.MaxMovesToEvaluate, m_settings.MaxMillisecondsForEvaluation);
        return {};
    }
    std::vector<match3::IMoveOption*> moves = options.ListValidMoveOptions();
    std::erase_if(moves, [this](const match3::IMoveOption* move) { return m_executedMoves.Contains(move); });
    // When the board has settled and only moves are left that were made before, they may be made again: otherwise the bot would
    // wait for ever.
    if (moves.empty() && session.GridHasSettled()) m_executedMoves.Clear();
    constexpr int k_percentSeen = 35;
    if (m_eyes) std::erase_if(moves, [this](const match3::IMoveOption*) { return m_eyes->Int(100) >= k_percentSeen; });
    return moves;
}

}  // namespace qa
