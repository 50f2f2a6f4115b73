#include "kit/framework/conditions/prerequisite.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace framework {

namespace {

const engine::Registered<ORPrerequisite> s_or;
const engine::Registered<PrerequisiteCollectionSO> s_collection;

}  // namespace

bool PrerequisiteCollection::CheckPrerequisites(const PrerequisitePackage& parameters) const {
    return std::all_of(prerequisites.begin(), prerequisites.end(),
                       [&](const auto& prerequisite) { return prerequisite->IsMet(parameters); });
}

bool ORPrerequisite::IsMet(const PrerequisitePackage& parameters) const {
    const auto& all = m_prerequisites.prerequisites;
    return std::any_of(all.begin(), all.end(), [&](const auto& prerequisite) { return prerequisite->IsMet(parameters); });
}

void ORPrerequisite::Describe(engine::Fields& f) { f("Prerequisites", m_prerequisites); }

void PrerequisiteCollectionSO::Describe(engine::Fields& f) { f("Prerequisites", m_prerequisites); }

}  // namespace framework
