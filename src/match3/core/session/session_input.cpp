/*
 * Gathers the commands for a frame, from touches, from automatic play or from outside. The base
 * class hands over the external commands first and then asks the derived class for its own.
 * Automatic play waits for its minimum time and for reported valid moves, then leaves the choice
 * of a move to PickNextMove. The switchable input forwards frames and commands to one active
 * input, but gives the session to all, so that each is ready when its turn comes.
 */
#include "match3/core/session/session_input.h"

#include <iterator>

#include "match3/core/basics/rng.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session.h"
#include "match3/core/session/touch_grid_input.h"
#include "match3/dynamics/moves/move_options.h"

namespace match3 {

namespace {

// The priority of the match that the move makes. Moves without a match of their own come last.
int PriorityOf(const IMoveOption* option) {
    // Not every option carries a match result; the cast gives null for those, and for a null
    // option.
    const auto* matching = dynamic_cast<const IMoveOptionMatchResult*>(option);
    const EntityMatchResult* result = matching ? matching->MatchResult() : nullptr;
    return result && result->PrimarySpecification() ? result->PrimarySpecification()->priority : std::numeric_limits<int>::min();
}

const IMoveOption* PickAny(const std::vector<IMoveOption*>& moves, RNG& rng) {
    return moves.empty() ? nullptr : moves[rng.NextInt(0, static_cast<int>(moves.size()))];
}

}  // namespace

void MatchGameSessionInputBase::CollectCommands(GridCommands& commands) {
    std::move(m_externalCommandBuffer.begin(), m_externalCommandBuffer.end(), std::back_inserter(commands));
    // Moving the elements out leaves null pointers behind, which would be collected in the next
    // frame without this.
    m_externalCommandBuffer.clear();
    CollectOwnCommands(commands);
}

bool MatchGameSessionInputBase::TryAddExternalCommand(std::unique_ptr<IGridCommand> command) {
    m_externalCommandBuffer.push_back(std::move(command));
    return true;
}

void MGSIInteractive::Update() { m_gridInput.Update(); }

void MGSIInteractive::CollectOwnCommands(GridCommands& commands) { m_gridInput.CollectCommands(commands); }

bool MGSIAutoPlayBase::ShouldAttemptMove() const { return Session().Time() - m_lastMovePickedTime >= m_minimumTime; }

void MGSIAutoPlayBase::CollectOwnCommands(GridCommands& commands) {
    // While boosts are placed, a player's touches do nothing either.
    const Maybe<IMatchGameSessionMode> mode = Session().Mode();
    // A mode without a translator gives touches no meaning; with no mode at all, play goes on.
    if (mode && !mode->GridInputCommandTranslator()) return;
    const Maybe<IGridMoveOptions> options = Session().Grid().MoveOptions();
    if (!ShouldAttemptMove() || !options || !options->ValidMovesReported()) return;
    const IMoveOption* const move = PickNextMove(options->ListValidMoveOptions());
    if (!move) return;
    commands.push_back(move->CreateCommand());
    // Noted only when a command was made, so after a frame without a move the next frame tries
    // again at once.
    m_lastMovePickedTime = Session().Time();
}

const IMoveOption* MGSIRandomAutoplay::PickNextMove(const std::vector<IMoveOption*>& validMoves) {
    return PickAny(validMoves, Session().RNG());
}

const IMoveOption* MGSIHighestPriorityMoveAutoplay::PickNextMove(const std::vector<IMoveOption*>& validMoves) {
    int highest = std::numeric_limits<int>::min();
    for (const IMoveOption* move : validMoves) highest = std::max(highest, PriorityOf(move));
    std::vector<IMoveOption*> best;
    // With priorities 5, 9 and 9 the choice falls between the two nines. If no move has a match,
    // all share the lowest int, which is also the starting value of highest, so all stay in the
    // draw.
    std::copy_if(validMoves.begin(), validMoves.end(), std::back_inserter(best), [&](auto* move) { return PriorityOf(move) == highest; });
    return PickAny(best, Session().RNG());
}

MGSISwitchable::MGSISwitchable(std::vector<IMatchGameSessionInput*> inputs) : m_inputs(std::move(inputs)) { SetActiveInputIndex(0); }

void MGSISwitchable::SetActiveInputIndex(int index) {
    // An index out of range keeps the present input; with an empty list, the constructor's call
    // ends here and no input is active.
    if (index < 0 || index >= static_cast<int>(m_inputs.size())) return;
    m_activeInput = m_inputs[index];
    // While it was inactive, the input may have missed a change of the mode.
    const Maybe<IMatchGameSessionMode> mode = m_session ? m_session->Mode() : Maybe<IMatchGameSessionMode>();
    if (mode && mode->GridInputCommandTranslator() && GridInput()) {
        GridInput()->SetInputCommandTranslator(mode->GridInputCommandTranslator());
    }
}

void MGSISwitchable::SetSession(IMatchGameSession& session) {
    m_session = session;
    for (IMatchGameSessionInput* input : m_inputs) input->SetSession(session);
}

void MGSISwitchable::Update() {
    if (m_activeInput) m_activeInput->Update();
}

void MGSISwitchable::CollectCommands(GridCommands& commands) {
    if (m_activeInput) m_activeInput->CollectCommands(commands);
}

bool MGSISwitchable::TryAddExternalCommand(std::unique_ptr<IGridCommand> command) {
    // The command goes to the input active now. If that one buffers it and another is made active
    // before the next collection, it waits until the first is active again.
    return m_activeInput && m_activeInput->TryAddExternalCommand(std::move(command));
}

}  // namespace match3
