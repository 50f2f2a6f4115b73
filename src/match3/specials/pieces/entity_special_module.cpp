/*
 * Connects a special piece with the state machine that it lives by, and decides what a swap does
 * to it. Time and updates are passed on to the machine unless the special is suspended. A
 * completed swap with an ordinary piece activates the special, while a swap with another special
 * can produce a combined one. The two originals then leave the grid without being destroyed, and
 * the combined special keeps references to them so that its machine can destroy them or send one
 * along.
 */
#include "match3/specials/pieces/entity_special_module.h"

#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/specials/pieces/special_combo.h"
#include "match3/specials/pieces/special_kinds.h"
#include "match3/specials/pieces/special_specification.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

// Members are built in the order of their declaration, so the machine receives this module before
// the damage and the volatile flag exist. Its constructor may store the module but must not read
// those two; the start state is chosen later, in Init.
EntitySpecialModule::EntitySpecialModule(IEntity& entity, const EntitySpecialSpecification& specification, DamageOffsets& damageOffsets)
    : IEntitySpecialModule(entity),
      m_specification(specification),
      m_damagePattern(damageOffsets, specification.extra.get()),
      m_fsm(CreateSpecialFSM(*this, specification)),
      m_damage(entity.Match().New<EntityDamage>(*this, DamageScopeEnum::Location, -1, DamageReasonEnum::Special)),
      m_isVolatile(specification.isVolatile) {}

// The result is null when the specification has no such settings or has an object of another type.
Maybe<const IPassengerEntityDamageSettings> EntitySpecialModule::PassengerEntityDamageSettings() const {
    return dynamic_cast<const IPassengerEntityDamageSettings*>(m_specification.passengerEntityDamageSettings.get());
}

void EntitySpecialModule::Initialise() {
    if (Entity().Pressable()) Entity().Pressable()->SetPressShouldConsumeMove(true);
    // The machine starts here and not in the constructor, because its start reads the finished
    // module and the entity's view.
    m_fsm.Init();
}

void EntitySpecialModule::SetDelta(Number delta) {
    IEntitySpecialModule::SetDelta(delta);
    m_fsm.SetDelta(delta);
}

void EntitySpecialModule::Update() {
    // A suspended special keeps its state: its machine stands still until the suspension is
    // lifted, as it is for a passenger that has been dropped.
    if (!m_suspendFunctionality) m_fsm.Update(true);
}

std::string EntitySpecialModule::DebugString() const { return IEntitySpecialModule::DebugString() + "\n" + m_fsm.DebugString(); }

bool EntitySpecialModule::IsGoingOff() const {
    const Maybe<IEntitySwappable> swappable = Entity().Swapping() ? Entity().Swapping()->Main() : Maybe<IEntitySwappable>();
    const Maybe<EntitySwap> swap = swappable ? swappable->Swap() : Maybe<EntitySwap>();
    // An accepted swap counts already, although the activation follows when the swap is completed.
    return (swap && swap->Result() == EntitySwapResultEnum::Accepted) || m_isVolatile || m_fsm.IsSetOff();
}

void EntitySpecialModule::OnSwapCompleted(Maybe<IEntitySwappable> other) {
    if (!Entity().Activatable()) return;
    if (other && other->Entity().Special()) {
        CreateSpecialCombo(*other);
    } else {
        // The other piece is passed on as what set the special off; it is null if there was none.
        Entity().Activatable()->TryActivate(other ? &other->Entity() : nullptr);
    }
}

// Called on both specials of a swap. The one that the player moved the other onto makes the combined special in its own cell, and
// that special destroys both.
void EntitySpecialModule::CreateSpecialCombo(IEntitySwappable& other) {
    IEntity& entity = Entity();
    IGrid& grid = *entity.Grid();
    const std::string_view type = GetComboEntityTypeToCreate(entity.EntityType(), other.Entity().EntityType());
    // Both specials get the same type from the lookup, so the role has to decide. The call whose
    // partner is passive creates nothing, which keeps a swap from making two combined specials.
    if (!type.empty() && other.SwapRole() != EntitySwapRoleEnum::Passive) {
        if (const Maybe<IEntity> combined = grid.EntityFactory().TryCreateEntity(type)) {
            // The cell is read before this special is detached below.
            PlaceOnGrid(*combined, grid, entity.Position().Coordinates());
            auto& special = dynamic_cast<EntitySpecialModule&>(*combined->Special());
            special.m_mergedEntityActive = entity;
            special.m_mergedEntityPassive = other.Entity();
            if (combined->View()) combined->View()->Update();
        }
    }
    // The special is taken off the grid but stays alive, since the combined one refers to it.
    // Suspending it keeps its own machine from running in the meantime.
    entity.TryDetachFromGrid();
    entity.TryDisassociateFromGrid();
    SetSuspendFunctionality(true);
}

}  // namespace match3
