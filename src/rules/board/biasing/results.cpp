#include "rules/board/biasing/results.h"

#include <fmt/core.h>

#include "engine/data/fields.h"

namespace board {

std::string BiasingScore::ToString() const { return fmt::format("{} : {}", engine::EnumName(Category), Value); }

void DiceRollResult::Describe(engine::Fields& f) { f("roll", Roll)("total", Total); }

void CardBiasingResult::Describe(engine::Fields& f) { f("selectedCardId", SelectedCardId); }

void SpinnerBiasingResult::Describe(engine::Fields& f) { f("propertyId", PropertyId); }

}  // namespace board
