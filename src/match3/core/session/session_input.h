#pragma once

#include <memory>
#include <vector>

#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IMatchGameSession;
class IMoveOption;
class TouchGridInput;

using GridCommands = std::vector<std::unique_ptr<IGridCommand>>;

// Makes the commands that touches stand for in a mode; none for a touch that means nothing there.
class IGridInputCommandTranslator {
public:
    virtual ~IGridInputCommandTranslator() = default;
    virtual std::unique_ptr<IGridCommand> TryCreateCommandForTapAtCoordinates(GridCoordinates coordinates) = 0;
    virtual std::unique_ptr<IGridCommand> TryCreateCommandForTapDownAtCoordinates(GridCoordinates coordinates) = 0;
    virtual std::unique_ptr<IGridCommand> TryCreateCommandForDragFromCoordinatesInDirection(GridCoordinates coordinates,
                                                                                            Direction direction) = 0;
};

// Where the commands of a session come from. The game can put its own in front.
class IMatchGameSessionInput {
public:
    virtual ~IMatchGameSessionInput() = default;
    // The player's fingers; none where nobody touches the board.
    virtual Maybe<TouchGridInput> GridInput() { return {}; }
    virtual void SetSession(IMatchGameSession& session) = 0;
    virtual void Update() = 0;
    virtual void CollectCommands(GridCommands& commands) = 0;
    virtual bool TryAddExternalCommand(std::unique_ptr<IGridCommand> command) = 0;
};

class MatchGameSessionInputBase : public IMatchGameSessionInput {
public:
    void SetSession(IMatchGameSession& session) override { m_session = session; }
    void Update() override {}
    // Collects the game's commands first.
    void CollectCommands(GridCommands& commands) override;
    bool TryAddExternalCommand(std::unique_ptr<IGridCommand> command) override;

protected:
    IMatchGameSession& Session() const { return *m_session; }

private:
    virtual void CollectOwnCommands(GridCommands& commands) = 0;

    GridCommands m_externalCommandBuffer;
    Maybe<IMatchGameSession> m_session;
};

// The input of a player.
class MGSIInteractive : public MatchGameSessionInputBase {
public:
    explicit MGSIInteractive(TouchGridInput& gridInput) : m_gridInput(gridInput) {}

    Maybe<TouchGridInput> GridInput() override { return m_gridInput; }
    void Update() override;

private:
    void CollectOwnCommands(GridCommands& commands) override;

    TouchGridInput& m_gridInput;
};

// An input that plays by itself: it picks a move whenever one is known and the last one is long enough ago.
class MGSIAutoPlayBase : public MatchGameSessionInputBase {
public:
    Number MinimumTimeBetweenPickingMoves() const { return m_minimumTime; }
    void SetMinimumTimeBetweenPickingMoves(Number seconds) { m_minimumTime = seconds; }
    bool ShouldAttemptMove() const;

private:
    void CollectOwnCommands(GridCommands& commands) override;
    // The move to make; none to wait.
    virtual const IMoveOption* PickNextMove(const std::vector<IMoveOption*>& validMoves) = 0;

    HighPrecisionNumber m_lastMovePickedTime = 0;
    Number m_minimumTime = 0;
};

class MGSIRandomAutoplay : public MGSIAutoPlayBase {
    const IMoveOption* PickNextMove(const std::vector<IMoveOption*>& validMoves) override;
};

// Picks any of the moves that make the best match.
class MGSIHighestPriorityMoveAutoplay : public MGSIAutoPlayBase {
    const IMoveOption* PickNextMove(const std::vector<IMoveOption*>& validMoves) override;
};

// Several inputs of which one counts at a time; the first to begin with.
class MGSISwitchable : public IMatchGameSessionInput {
public:
    explicit MGSISwitchable(std::vector<IMatchGameSessionInput*> inputs);

    // Lets another input count; nothing happens when there is no such one.
    void SetActiveInputIndex(int index);

    Maybe<TouchGridInput> GridInput() override { return m_activeInput ? m_activeInput->GridInput() : Maybe<TouchGridInput>(); }
    void SetSession(IMatchGameSession& session) override;
    void Update() override;
    void CollectCommands(GridCommands& commands) override;
    bool TryAddExternalCommand(std::unique_ptr<IGridCommand> command) override;

private:
    std::vector<IMatchGameSessionInput*> m_inputs;
    Maybe<IMatchGameSessionInput> m_activeInput;
    Maybe<IMatchGameSession> m_session;
};

}  // namespace match3
