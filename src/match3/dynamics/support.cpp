/*
 * Records which pieces an entity supports and through which sources, by handing the work to a
 * contact tracker and turning its result into success or failure.
 */
#include "match3/dynamics/support.h"

namespace match3 {

namespace {

// Any result but Error counts as success, so a call need not have changed anything to return true.
bool Succeeded(ContactTrackerReturnEnum result) { return result != ContactTrackerReturnEnum::Error; }

}  // namespace

bool EntitySupportBase::TryAddSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) {
    return Succeeded(m_supportingTracker.TryAddSource(supportable, source));
}

bool EntitySupportBase::TryRemoveSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) {
    return Succeeded(m_supportingTracker.TryRemoveSource(supportable, source));
}

bool EntitySupportBase::TryRemoveSupportingAllSources(IEntitySupportable& supportable) {
    return Succeeded(m_supportingTracker.TryRemoveAllSources(supportable));
}

void EntitySupportBase::TryRemoveAllSupporting() {
    const std::vector<IEntitySupportable*> supporting = Supporting();  // each may settle anew at once
    for (IEntitySupportable* supportable : supporting) supportable->TryRemoveSupportAllSources(*this);
    // Clears what is left after the supported pieces have let go.
    m_supportingTracker.TryRemoveAll();
}

}  // namespace match3
