#include "match3/specials/pieces/special_swap.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/specials/pieces/special_combo.h"
#include "match3/specials/pieces/special_module.h"

namespace match3 {

// Whether the special can be swapped. Not while it is about to go off: a second swap would replace the one that sets it off.
bool EntitySpecialSwappable::Ready() const { return EntitySwappable::Ready() && !(Entity().Special() && Entity().Special()->IsGoingOff()); }

EntitySwapValidationEnum EntitySpecialSwappable::ValidatePostSwap(Maybe<IEntitySwappable> other) {
    using Answer = EntitySwapValidationEnum;
    if (!other) return Answer::Validate;
    const IEntity& entity = other->Entity();
    if (entity.Special() && GetComboEntityTypeToCreate(Entity().EntityType(), entity.EntityType()).empty()) return Answer::DoNotValidate;
    const bool isDefault = dynamic_cast<EntityDefaultSwappable*>(other.Get());
    return isDefault && Specification().preventSwapWithDefaultSwappables ? Answer::DoNotValidate : Answer::Validate;
}

Maybe<IMoveOption> EntitySpecialSwappable::CreateSwapMoveOption(Direction direction) {
    return Entity().Match().New<SpecialSwapMoveOption>(*this, direction);
}

}  // namespace match3
