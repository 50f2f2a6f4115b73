#pragma once

#include "engine/base/ref.h"

namespace board {
class CardHandler;
class ICard;
}  // namespace board

namespace framework {
class FlowStack;
class FlowState;
}  // namespace framework

namespace world {

struct WorldSceneServices;

// Plays a drawn card, and makes the flow state that follows from it; none when nothing does. The card's popup swaps itself for it.
engine::Maybe<framework::FlowState> TryHandleCard(WorldSceneServices& services, const board::CardHandler& handler,
                                                  engine::Maybe<const board::ICard> card);

// Replaces the state on top of the flow stack by the next one, or just removes it when there is none.
void SwapOrPop(framework::FlowStack& stack, engine::Maybe<framework::FlowState> next);

}  // namespace world
