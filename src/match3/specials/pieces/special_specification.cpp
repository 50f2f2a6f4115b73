/*
 * Ties the settings of a special piece to the keys that name them in data. The keys stand apart
 * from the members' names, as with isVolatile under "Volatile", so renaming a member leaves the
 * keys as they are.
 */
#include "match3/specials/pieces/special_specification.h"

#include "engine/data/fields.h"

namespace match3 {

void EntitySpecialSpecification::Describe(engine::Fields& f) {
    f("PositionViewDriver", positionViewDriver)("ScaleViewDriver", scaleViewDriver)("FSMAnimationViewDriver", fsmAnimationViewDriver);
    f("LayerViewDriver", layerViewDriver)("SpawningAnimation", spawningAnimation);
    f("PreGameBoostSpawningAnimation", preGameBoostSpawningAnimation);
    f("WinStreakBoostSpawningAnimation", winStreakBoostSpawningAnimation)("IdleAnimation", idleAnimation);
    f("ActivatingAnimation", activatingAnimation)("ActivatedAnimation", activatedAnimation);
    f("ActivatedPlaceholderDuration", activatedPlaceholderDuration)("Volatile", isVolatile)("Extra", extra);
    f("PassengerEntityDamageSettings", passengerEntityDamageSettings);
}

}  // namespace match3
