/*
 * Turns the grid's activity flags into yes-or-no signals and runs the shared states that react to
 * them. UpdateStates drives each state, whose signal then calls its handler on a change.
 */
#include "match3/core/basics/shared_states.h"

#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"

namespace match3 {

namespace {

constexpr GridActivityFlags k_limboActivityFlags = GridActivityFlags::ExecutiveMatch | GridActivityFlags::Special;

}  // namespace

void GridActivityFlagDiscreteSignal::Update() {
    const GridActivityFlags seen = m_grid.ActivityFlags() & m_mask;
    const bool value = m_any ? seen != GridActivityFlags::None : seen == m_targetFlags;
    if (!Value.IsEqual(value)) Value.SetValue(value);
}

LimboSharedState::LimboSharedState(IGrid& grid)
    : SignalMonitoringSharedState("Limbo", {grid, k_limboActivityFlags, k_limboActivityFlags, true}, true, false), m_grid(grid) {}

void LimboSharedState::OnSignalValueChanged(bool value) {
    IterateOwners([value](ILimboSharedStateOwner& owner) { owner.OnSignalValueChanged(value); });
    // Keeps each Lock paired with one Release. Owners have already heard the news by now.
    if (value == m_lockedInput) return;
    m_lockedInput = value;
    if (value) {
        m_grid.CommandProcessor().Lock();
    } else {
        m_grid.CommandProcessor().Release();
    }
}

void GridSharedStates::UpdateStates(Number dt) {
    for (std::size_t i = 0; i < m_orderedSharedStates.size();) {
        if (m_orderedSharedStates[i]->Update(dt)) {
            // The next state slides into this index, so it is not advanced. The finished one stays
            // in both maps and can still be found.
            m_orderedSharedStates.erase(m_orderedSharedStates.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
}

bool GridSharedStates::TryRegister(std::type_index type, ISharedState& state) {
    // The name is claimed first, so a refused state leaves the other two lists untouched.
    if (!m_sharedStatesByName.TryAdd(state.Name(), &state)) return false;
    m_orderedSharedStates.push_back(&state);
    m_sharedStatesByType[type].push_back(&state);
    return true;
}

}  // namespace match3
