#pragma once

#include "rules/board/framework/dice_roller.h"
#include "rules/board/framework/presenters.h"

namespace board {

// How a token gets from its tile to the one that a roll gives.
class IBoardTraversalStrategy {
public:
    virtual ~IBoardTraversalStrategy() = default;
    virtual engine::Task<> TraverseAsync(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) = 0;
    // Ends the walk the next time that it checks for this. The token then stops on no tile.
    virtual void Abort() = 0;
};

// The plain walk: tile by tile, with each tile's behaviours awaited.
class ForwardTraversal : public engine::Living, public IBoardTraversalStrategy {
public:
    engine::Task<> TraverseAsync(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) override;
    void Abort() override { m_abort = true; }

    static TilePresenter& FindDestinationTilePresenter(const BoardPresenter& board, const AvatarPresenter& avatar, int rolledValue);

protected:
    // Moves the token by one hop.
    virtual engine::Task<> MoveAvatarAsync(AvatarPresenter& avatar, TilePresenter& targetTile);

    bool m_abort = false;
};

// The two halves of a turn: roll and move. The controller refuses nothing; the flows keep turns apart.
class MainController : public engine::Living {
public:
    MainController(BoardPresenter& boardPresenter, AvatarPresenter& avatarPresenter, DiceRoller& diceRoller,
                   IBoardTraversalStrategy& traversalStrategy)
        : m_boardPresenter(boardPresenter),
          m_avatarPresenter(avatarPresenter),
          m_diceRoller(diceRoller),
          m_traversalStrategy(traversalStrategy) {}

    void SetTraversalStrategy(IBoardTraversalStrategy& strategy) { m_traversalStrategy = strategy; }
    void SetDiceRoller(DiceRoller& diceRoller) { m_diceRoller = diceRoller; }

    engine::Task<> TriggerRoll() { return m_diceRoller->RollDice(); }
    // Moves the token by what the last roll gave.
    engine::Task<> MoveAvatarAsync() { return MoveAvatarAsync(m_diceRoller->RolledAmount()); }
    engine::Task<> MoveAvatarAsync(int rolledValue) {
        return m_traversalStrategy->TraverseAsync(m_boardPresenter, m_avatarPresenter, rolledValue);
    }
    void AbortMoveAvatar() { m_traversalStrategy->Abort(); }

protected:
    BoardPresenter& m_boardPresenter;

private:
    AvatarPresenter& m_avatarPresenter;
    engine::Maybe<DiceRoller> m_diceRoller;
    engine::Maybe<IBoardTraversalStrategy> m_traversalStrategy;
};

}  // namespace board
