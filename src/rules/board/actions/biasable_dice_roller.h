#pragma once

#include "rules/board/framework/dice_roller.h"

namespace board {

class BoardActionService;

// A request to the board that a flow state looks at each frame until it is completed.
template <class T = void>
using AsyncBoardAction = engine::Task<T>;

// The two sides of a die: what is seen, and what counts.
struct DieParts {
    engine::Maybe<IDieView> View;
    std::shared_ptr<const DieModel> Model;
};

// Dice whose faces BoardActionService decides; they look like any others.
class BiasableDiceRoller : public DiceRoller {
public:
    // A roller starts with the first two of its dice.
    BiasableDiceRoller(BoardActionService& boardActionService, IDiceRollerView& view, engine::List<DieParts> dice, engine::Random& random);

    const engine::List<DieParts>& InitialDiceSet() const { return m_initialDiceSet; }
    // Rolls with the first `count` dice of the initial set from now on.
    void SetNumDice(int count);

    // The decision about the last roll; none before the first.
    const std::optional<AsyncBoardAction<>>& CurrentRollRequest() const { return m_currentRollRequest; }
    // Sets the faces of the next roll. A die for which there is no face rolls by itself.
    void SetDiceRolls(const engine::List<int>& faces);

protected:
    void HandleDiceRoll() override { m_currentRollRequest = PerformDiceRoll(); }

private:
    engine::Task<> PerformDiceRoll();

    BoardActionService& m_boardActionService;
    const engine::List<DieParts> m_initialDiceSet;
    engine::Random& m_random;
    std::optional<AsyncBoardAction<>> m_currentRollRequest;
};

}  // namespace board
