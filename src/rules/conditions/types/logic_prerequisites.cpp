/*
 * Registers the two plain logical conditions and defines how the comparing ones describe their
 * operator, for the value types listed at the end.
 */
#include "rules/conditions/types/logic_prerequisites.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace conditions {

static const engine::Registered<AlwaysFalsePrerequisite> s_alwaysFalse;
static const engine::Registered<ANDPrerequisite> s_and;

void ANDPrerequisite::Describe(engine::Fields& f) { f("Prerequisites", Prerequisites); }

template <class T>
void GameComparisonPrerequisite<T>::Describe(engine::Fields& f) {
    framework::ComparisonPrerequisiteBase<T>::Describe(f);
    f("Comparison", m_comparison);
}

// The template's body is in this file, so a comparison of another type needs a line here and its
// extern twin in the header.
template class GameComparisonPrerequisite<int>;
template class GameComparisonPrerequisite<double>;
template class GameComparisonPrerequisite<engine::DateTime>;

}  // namespace conditions
