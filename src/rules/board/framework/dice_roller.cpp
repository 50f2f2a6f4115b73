#include "rules/board/framework/dice_roller.h"

#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace board {

static const engine::Registered<DieModel> s_dieModel;

void DieModel::Describe(engine::Fields& f) { f("Faces", Faces); }

Die::Die(std::shared_ptr<const DieModel> model, IDieView& view, engine::Random& random)
    : m_model(std::move(model)), m_view(view), m_random(random) {
    m_view.Initialise();
}

void Die::Roll() { m_result = m_random.Int(m_model->Min(), m_model->Max() + 1); }

DiceRoller::DiceRoller(IDiceRollerView& view, Dice dice) : m_view(view) {
    m_view.Initialise({});
    ChangeDiceSet(std::move(dice));
}

void DiceRoller::ChangeDiceSet(Dice dice) {
    m_dice.swap(dice);  // the old ones live until the view has let go of them
    m_view.OnDiceSetChanged(DiceSet());
}

engine::List<IDie*> DiceRoller::DiceSet() const {
    engine::List<IDie*> dice;
    for (const auto& die : m_dice) dice.Add(die.get());
    return dice;
}

int DiceRoller::MinRoll() const {
    int total = 0;
    for (const auto& die : m_dice) total += die->Model().Min();
    return total;
}

int DiceRoller::MaxRoll() const {
    int total = 0;
    for (const auto& die : m_dice) total += die->Model().Max();
    return total;
}

float DiceRoller::MaximumRollDuration() const {
    float longest = 0;
    for (const auto& die : m_dice) longest = std::max(longest, die->View().RollDuration());
    return longest;
}

engine::Task<> DiceRoller::RollDice() {
    const Dice shown = m_dice;  // keeps the dice alive until the view has shown them, even if the set is replaced meanwhile
    HandleDiceRoll();
    co_await m_view.HandleRolledAmountUpdate(DiceSet());
}

void DiceRoller::HandleDiceRoll() {
    m_rolledAmount = 0;
    for (const auto& die : m_dice) {
        die->Roll();
        m_rolledAmount += die->Result();
    }
}

bool DiceRoller::DiceRollsIdentical() const {
    return std::ranges::all_of(m_dice, [this](const auto& die) { return die->Result() == m_dice[0]->Result(); });
}

}  // namespace board
