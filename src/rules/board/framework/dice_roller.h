#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/ref.h"
#include "rules/board/framework/board_views.h"

namespace engine {
class Random;
}

namespace board {

// The faces of a die, the lowest first. Only the first and the last count: it shows every number between them.
class DieModel : public engine::Asset {
public:
    engine::List<int> Faces{1, 2, 3, 4, 5, 6};

    int Min() const { return Faces[0]; }
    int Max() const { return Faces[Faces.size() - 1]; }

    void Describe(engine::Fields& f) override;
};

class IDie {
public:
    virtual ~IDie() = default;
    // The face on top; 0 until it has been rolled.
    virtual int Result() const = 0;
    virtual IDieView& View() const = 0;
    virtual const DieModel& Model() const = 0;
    virtual void Roll() = 0;
};

class Die : public IDie {
public:
    Die(std::shared_ptr<const DieModel> model, IDieView& view, engine::Random& random);

    int Result() const override { return m_result; }
    IDieView& View() const override { return m_view; }
    const DieModel& Model() const override { return *m_model; }
    void Roll() override;
    void OverrideResult(int value) { m_result = value; }

private:
    const engine::Shared<const DieModel> m_model;
    IDieView& m_view;
    engine::Random& m_random;
    int m_result = 0;
};

// Rolls a set of dice, each by itself, and has them shown.
class DiceRoller : public engine::Living {
public:
    using Dice = engine::List<std::shared_ptr<IDie>>;

    DiceRoller(IDiceRollerView& view, Dice dice);

    void ChangeDiceSet(Dice dice);
    engine::List<IDie*> DiceSet() const;
    int DiceAmount() const { return m_dice.Count(); }
    int MinRoll() const;
    int MaxRoll() const;
    // How long the slowest die rolls, in seconds.
    float MaximumRollDuration() const;

    // Rolls all dice. Their faces are known when this returns; the task is done when they have been shown.
    engine::Task<> RollDice();
    int RolledAmount() const { return m_rolledAmount; }
    // Lets a tester move the token without a roll.
    void OverrideRolledAmount(int amount) { m_rolledAmount = amount; }
    bool DiceRollsIdentical() const;

protected:
    virtual void HandleDiceRoll();

    int m_rolledAmount = 0;

private:
    IDiceRollerView& m_view;
    Dice m_dice;
};

}  // namespace board
