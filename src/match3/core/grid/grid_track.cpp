/*
 * Strings cells into a column from the head down and, when one cell's policy changes, carries the
 * resulting status to the cells below.
 */
#include "match3/core/grid/grid_track.h"

#include "match3/core/grid/grid_location.h"

namespace match3 {

void GridTrack::AddLocation(IGridLocation& location) {
    location.SetTrack(*this, Length());
    m_locations.push_back(&location);
}

void GridTrack::JoinToTrack(GridTrack& joins, int index) {
    m_joins = joins;
    m_joinsAtIndex = index;
}

void GridTrack::OnCascadePolicyChangedAtIndex(int index) {
    using Policy = GridLocationCascadePolicyEnum;
    using Status = GridLocationCascadeStatusEnum;
    const Policy policy = m_locations.at(index)->CascadePolicy();
    Status status = Status::Permitted;
    if (policy == Policy::DenyCascades) status = Status::Denied;
    if (policy == Policy::NoPolicy && index > 0) status = m_locations[index - 1]->CascadeStatus();

    for (int i = index; i < Length(); ++i) {
        IGridLocation& location = *m_locations[i];
        // A cell with its own policy shields those below it. For head Deny, then NoPolicy, then
        // Permit, the second is denied and the third keeps its status.
        if (i > index && location.CascadePolicy() != Policy::NoPolicy) return;
        if (location.CascadeStatus() == status) return;
        location.SetCascadeStatus(status);
    }
}

}  // namespace match3
