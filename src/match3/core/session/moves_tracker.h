#pragma once

#include "match3/core/basics/numbers.h"

namespace match3 {

class IMatchGameSessionAdapter;

// The moves that the player has left.
class IMovesTracker {
public:
    virtual ~IMovesTracker() = default;
    virtual int InitialMoves() const = 0;
    virtual int MovesRemaining() const = 0;  // -1 without a limit
    // Sets the moves and tells the game, also when they stay the same.
    virtual void SetMovesRemaining(int moves) = 0;
    virtual void ConsumeMove() = 0;
    virtual bool IsOutOfMoves() const = 0;
    // The share of the moves that is left: 1 at the start, 0 at the end.
    virtual Number NormalizedMovesRemaining() const = 0;
};

class FiniteMovesTracker : public IMovesTracker {
public:
    FiniteMovesTracker(IMatchGameSessionAdapter& adapter, int initialMoves) : m_adapter(adapter), m_initialMoves(initialMoves) {}

    int InitialMoves() const override { return m_initialMoves; }
    int MovesRemaining() const override { return m_moves; }
    void SetMovesRemaining(int moves) override;
    void ConsumeMove() override { SetMovesRemaining(m_moves - 1); }
    bool IsOutOfMoves() const override { return m_moves <= 0; }
    Number NormalizedMovesRemaining() const override { return static_cast<Number>(m_moves) / static_cast<Number>(m_initialMoves); }

private:
    IMatchGameSessionAdapter& m_adapter;
    int m_initialMoves;
    int m_moves = 0;
};

class InfiniteMovesTracker : public IMovesTracker {
public:
    explicit InfiniteMovesTracker(IMatchGameSessionAdapter& adapter) : m_adapter(adapter) {}

    int InitialMoves() const override { return 0; }
    int MovesRemaining() const override { return -1; }
    void SetMovesRemaining(int moves) override;
    void ConsumeMove() override {}
    bool IsOutOfMoves() const override { return false; }
    Number NormalizedMovesRemaining() const override { return 1; }

private:
    IMatchGameSessionAdapter& m_adapter;
};

}  // namespace match3
