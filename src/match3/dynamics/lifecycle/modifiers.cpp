/*
 * Turns the modifier keys that would inhibit something into conditions on the entity, skipping
 * unknown keys with a warning.
 */
#include "match3/dynamics/lifecycle/modifiers.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"

namespace match3 {

int AddInhibitingModifiers(ConditionListBase& to, IEntity& entity, std::span<const std::string> keys) {
    if (!entity.Modifier()) return 0;
    int added = 0;
    for (const std::string& key : keys) {
        const Maybe<ObservableBool> applied = entity.Modifier()->TryGetObservableBoolForModifierType(key);
        if (!applied) {
            foundation::LogUtils::WarningLog("Couldn't find receiver with key " + key);
            continue;
        }
        // Expecting false makes the condition hold while no such modifier is applied, and fail
        // once one is.
        to.AddCondition(entity.Match().New<ObservableValueCondition<bool>>(*applied, false));
        ++added;
    }
    return added;
}

}  // namespace match3
