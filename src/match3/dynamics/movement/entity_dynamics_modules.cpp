/*
 * Passes the joining and leaving of the board, and the calls to find or drop support, on to the
 * parts that a module offers, and skips a part that is not there. Leaving cuts the relations with
 * other pieces first and then takes the piece out of its tunnel.
 */
#include "match3/dynamics/movement/entity_dynamics_modules.h"

#include "match3/core/entities/entity_unit.h"

namespace match3 {

void EntityDynamicsModuleBase::OnAttachedToGrid() {
    if (Supportable()) Supportable()->EstablishSupport();
}

void EntityDynamicsModuleBase::OnDetachedFromGrid() {
    ClearEntityRelationships();
    if (Flow()) Flow()->SetTunnel(nullptr);
}

void EntityDynamicsModuleBase::ClearEntityRelationships() {
    if (Support()) Support()->TryRemoveAllSupporting();
    RemoveSupport();
}

void EntityDynamicsModuleBase::EstablishSupport() {
    if (Supportable()) Supportable()->EstablishSupport();
    if (Cascadable()) Cascadable()->EstablishSupport();
}

void EntityDynamicsModuleBase::RemoveSupport() {
    if (Supportable()) Supportable()->TryRemoveAllSupport();
    if (Cascadable()) Cascadable()->TryRemoveAllSupport();
}

void EntityLinearDynamicsModule::Update() {
    m_flow.Flow(m_speed.IncrementFlowSpeedAndGetDistanceCovered(Delta()), false);
    ScheduleUpdateNextFrame();
}

void EntityStaticDynamicsModule::SetCascadePolicy(GridLocationCascadePolicyEnum policy) {
    if (policy == m_dynamicCascadePolicy) return;
    m_dynamicCascadePolicy = policy;
    // Off the board there is no cell to tell; the new policy is stored already.
    if (!Entity().AttachedToGrid()) return;
    for (IEntityUnit* unit : Entity().Units()) {
        if (unit->Location()) unit->Location()->OnEntityUnitCascadePolicyChanged(*unit);
        // In mid-step a unit can have two cells, the one it leaves and the one it enters, so both
        // are told.
        if (unit->Destination()) unit->Destination()->OnEntityUnitCascadePolicyChanged(*unit);
    }
}

}  // namespace match3
