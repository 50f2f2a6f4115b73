/*
 * Keeps the supporter's side of the support relations in a contact tracker, which holds a piece
 * together with the sources that touch. The results say whether the tracker accepted the change.
 */
#include "match3/dynamics/movement/support.h"

namespace match3 {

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
    // Pieces may react at once to the loss of their support.
    for (std::size_t i = 0; i < Supporting().size(); ++i) Supporting()[i]->TryRemoveSupportAllSources(*this);
    // Comes last because the loop reads the same tracker; emptied earlier, it would leave no piece
    // to tell.
    m_supportingTracker.TryRemoveAll();
}

}  // namespace match3
