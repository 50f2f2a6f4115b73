/*
 * Loads the table of counted contexts as an asset and answers which type a context has by
 * searching that table.
 */
#include "match3/core/objectives/objective_type_register.h"

#include <algorithm>
#include <ranges>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

static const engine::Registered<ObjectiveTypeRegister> s_register;

void ObjectiveTypeContextBucket::Describe(engine::Fields& f) { f("Type", type, engine::FieldStyle::ByName)("Contexts", contexts); }

void ObjectiveTypeRegister::Describe(engine::Fields& f) { f("Types", m_types); }

std::optional<ObjectiveTypeEnum> ObjectiveTypeRegister::TryGetByContext(std::string_view context) const {
    // Of several types that list the context, the last one counts.
    for (const ObjectiveTypeContextBucket& bucket : m_types | std::views::reverse) {
        // The comparison is exact, so a context that differs only in case is not found.
        if (std::find(bucket.contexts.begin(), bucket.contexts.end(), context) != bucket.contexts.end()) return bucket.type;
    }
    // An empty result tells the caller that the context isn't counted.
    return std::nullopt;
}

}  // namespace match3
