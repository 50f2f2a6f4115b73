#include "rules/board/actions/biasable_dice_roller.h"

#include "rules/board/actions/board_action_service.h"

namespace board {

BiasableDiceRoller::BiasableDiceRoller(BoardActionService& boardActionService, IDiceRollerView& view, engine::List<DieParts> dice,
                                       engine::Random& random)
    : DiceRoller(view, {}), m_boardActionService(boardActionService), m_initialDiceSet(std::move(dice)), m_random(random) {
    SetNumDice(m_initialDiceSet.Count());  // shows all dice once, so that the view knows them and can put the spare one away
    SetNumDice(2);
}

void BiasableDiceRoller::SetNumDice(int count) {
    Dice dice;
    for (int i = 0; i < count; ++i) dice.Add(std::make_shared<Die>(m_initialDiceSet[i].Model, *m_initialDiceSet[i].View, m_random));
    ChangeDiceSet(std::move(dice));
}

engine::Task<> BiasableDiceRoller::PerformDiceRoll() { SetDiceRolls(co_await m_boardActionService.RollDice(*this)); }

void BiasableDiceRoller::SetDiceRolls(const engine::List<int>& faces) {
    m_rolledAmount = 0;
    const engine::List<IDie*> dice = DiceSet();
    for (int i = 0; i < dice.Count(); ++i) {
        auto& die = dynamic_cast<Die&>(*dice[i]);
        i < faces.Count() ? die.OverrideResult(faces[i]) : die.Roll();
        m_rolledAmount += die.Result();
    }
}

}  // namespace board
