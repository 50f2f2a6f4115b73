#pragma once

#include "match3/dynamics/moves/move_option.h"
#include "match3/dynamics/moves/swappable.h"

namespace match3 {

// Lets specials be swapped without a match: with ordinary pieces, into empty cells, and with those specials that they make something with.
class EntitySpecialSwappable : public EntitySwappable {
public:
    using EntitySwappable::EntitySwappable;

    bool Ready() const override;
    // A swap is judged alike before and after the pieces have changed places.
    EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable> other) override { return ValidatePostSwap(other); }
    EntitySwapValidationEnum ValidatePostSwap(Maybe<IEntitySwappable> other) override;

protected:
    bool AllowSwapIntoUnobstructedLocation() const override { return true; }
    Maybe<IMoveOption> CreateSwapMoveOption(Direction direction) override;
};

// A special's swap as a move: possible whenever the special allows it; there is no match to look for.
class SpecialSwapMoveOption : public SwapMoveOption {
public:
    using SwapMoveOption::SwapMoveOption;

protected:
    bool DerivedTryEvaluateMove(IGridLocation&) override { return false; }
};

}  // namespace match3
