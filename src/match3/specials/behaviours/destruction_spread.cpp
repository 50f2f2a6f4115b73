/*
 * Passes destruction from an entity to adjacent entities of the same type and group, cell by cell.
 * Depleted health or a finished countdown marks the entity as destroyed and starts a countdown in
 * its neighbours' modules, which then do the same in turn. The state never returns to Alive, and
 * that keeps two neighbours from setting each other off again.
 */
#include "match3/specials/behaviours/destruction_spread.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

static const engine::Registered<DestructionSpreadEffectBehaviourExtraProxySO> s_destructionSpread;

void DestructionSpreadEffectBehaviourExtraProxySO::Describe(engine::Fields& f) { f("SpreadSpeed", spreadSpeed); }

void DestructionSpreadEffectBehaviourModule::Initialise() {
    if (Entity().Health()) Entity().Health()->OnHealthDepleted.Add(this, &DestructionSpreadEffectBehaviourModule::OnHealthDepleted);
}

void DestructionSpreadEffectBehaviourModule::SetDelayedDestruction() {
    // A countdown that already runs isn't restarted by a second neighbour. The speed check also
    // keeps the division below from dividing by zero.
    if (m_state != SpreadEffectStateEnum::Alive || m_settings.spreadSpeed <= 0) return;
    m_state = SpreadEffectStateEnum::CountdownToDestruction;
    // The time to cross one cell: a speed of 4 cells a second gives 0.25 seconds.
    m_remainingTimeUntilDestruction = 1 / m_settings.spreadSpeed;
    ScheduleUpdateNextFrame();
}

void DestructionSpreadEffectBehaviourModule::Update() {
    // If the health was depleted during the countdown, the spread has already happened and the
    // countdown is dropped.
    if (m_state != SpreadEffectStateEnum::CountdownToDestruction) return;
    // Keeps the board busy while the destruction still spreads, though nothing may be seen of it.
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    m_remainingTimeUntilDestruction -= Delta();
    if (m_remainingTimeUntilDestruction > 0) {
        ScheduleUpdateNextFrame();
        return;
    }
    // Spreads before the lifecycle ends, while the entity's position and group are still at hand.
    // A depletion event raised later finds the state Destroyed and does nothing.
    OnHealthDepleted(Entity());
    TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Destroy);
}

bool DestructionSpreadEffectBehaviourModule::IsOfSameGroup(const IEntity& other) const {
    // Needs a group on this entity; OnHealthDepleted returns early without one.
    return other.EntityType() == Entity().EntityType() && other.Group() && other.Group()->Id() == Entity().Group()->Id();
}

void DestructionSpreadEffectBehaviourModule::OnHealthDepleted(IEntity&) {
    if (std::exchange(m_state, SpreadEffectStateEnum::Destroyed) == SpreadEffectStateEnum::Destroyed || !Entity().Group()) return;
    const IGrid& grid = *Entity().Grid();
    for (const Direction direction : grid.Format().GroupingDirections()) {
        const auto location = grid.TryGetLocation(grid.Format().GetNeighbourCoordinates(Entity().Position().Coordinates(), direction));
        if (!location) continue;
        for (const IEntityUnit* unit : location->AllUnits()) {
            if (!IsOfSameGroup(unit->Entity())) continue;
            const auto neighbour = TryGetBehaviourModule<DestructionSpreadEffectBehaviourModule>(unit->Entity());
            if (neighbour) neighbour->SetDelayedDestruction();
        }
    }
}

}  // namespace match3
