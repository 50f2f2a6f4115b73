/*
 * Carries a piece over the board by splitting a distance into steps from cell to cell. Flow turns
 * away a piece that is held up, unless support is deferred, and then repeats two phases:
 * TryBeginAnyTravel finds a direction and claims the target cells for all units together, and
 * TryCompleteTravel raises the progress until the step ends and the units change cells. Claims are
 * pending at first and confirmed once no unit is obstructed, so a failed attempt drops no support.
 * The position keeps the progress, so a step that is cut short goes on in the next call.
 */
#include "match3/dynamics/movement/entity_flow.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_lock.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/grid/grid_tunnel.h"
#include "match3/dynamics/movement/dynamics_module.h"

namespace match3 {

namespace {

// A piece that rests on something still counts as free while one of its diagonals is open, as it
// can slide off. Without a Supportable it is never held up.
bool IsHeldUp(IEntityDynamicsModule& dynamics) {
    const Maybe<IEntitySupportable> supportable = dynamics.Supportable();
    if (!supportable || supportable->SupportState().IsEqual(ContactTrackerStatusEnum::None)) return false;
    return !dynamics.Cascadable() || !dynamics.Cascadable()->CascadeAvailable();
}

}  // namespace

Direction EntityGravityDynamicsFlow::Direction() const { return Entity().FlowDirection(); }

void EntityDynamicsFlowBase::SetTunnel(Maybe<IGridTunnel> tunnel) {
    if (tunnel == m_tunnel) return;
    // The member is switched before either tunnel is told, so code that runs in those calls reads
    // the new tunnel.
    const Maybe<IGridTunnel> left = std::exchange(m_tunnel, tunnel);
    if (left) left->OnEntityExitedTunnel(m_entity);
    if (tunnel) tunnel->OnEntityEnteredTunnel(m_entity);
}

// Where a step has length 1 and nothing is in the way, a distance of 2.5 gives two complete steps
// and a third that stops at progress 0.5: the result is TravelIncomplete with 2.5 travelled. A
// distance of 2 ends on TravelCompleted.
IEntityFlow::Flowed EntityDynamicsFlowBase::Flow(Number distance, bool deferSupport) {
    IEntityDynamicsModule& dynamics = *m_entity.Dynamics();
    if (!deferSupport && IsHeldUp(dynamics)) return {FlowResultEnum::IsSupported, 0};

    IEntityPosition& position = m_entity.Position();
    // Listeners that hear of a step may take the piece off the board or destroy it.
    const auto isStillThere = [this, wasAttached = m_entity.AttachedToGrid()] {
        return m_entity.Valid() && (m_entity.AttachedToGrid() || !wasAttached);
    };
    auto result = FlowResultEnum::TravelIncomplete;
    Number remaining = distance;
    while (remaining > 0 && isStillThere()) {
        // Reset on each round, so a piece that completes one step and cannot begin the next
        // reports TravelIncomplete, with the first step still counted in the distance.
        result = FlowResultEnum::TravelIncomplete;
        if (!position.Travelling()) {
            if (!TryBeginAnyTravel(dynamics) || !position.Travelling()) break;
            BeganTravelToGridCoordinatesEvent.Raise(position.Destination());
            if (!isStillThere()) break;
        }
        Number travelled = 0;
        const bool isComplete = TryCompleteTravel(remaining, travelled);
        remaining -= travelled;
        if (!isComplete) break;
        CompletedTravelToGridCoordinatesEvent.Raise(position.Coordinates());
        result = FlowResultEnum::TravelCompleted;
        // The lock is looked at when a step ends, so it does not halt a piece between two cells;
        // the rest of the distance is given up.
        if (m_entity.FlowLock().Locked.Value()) {
            result = FlowResultEnum::TravelFlowLocked;
            break;
        }
    }
    return {result, distance - remaining};
}

bool EntityDynamicsFlowBase::TryBeginAnyTravel(IEntityDynamicsModule& dynamics) {
    if (TryBeginTravel(Direction())) return true;
    // The cascade sensors answer from their last refresh, so they have to be refreshed here before
    // their directions are read.
    dynamics.EstablishSupport();
    const Maybe<IEntityCascadable> cascadable = dynamics.Cascadable();
    if (!cascadable) return false;
    const std::optional<match3::Direction> primary = cascadable->TryGetPrimaryCascadeDirection();
    if (primary && TryBeginTravel(*primary)) return true;
    const std::optional<match3::Direction> secondary = cascadable->TryGetSecondaryCascadeDirection();
    return secondary && TryBeginTravel(*secondary);
}

bool EntityDynamicsFlowBase::TryBeginTravel(match3::Direction direction) {
    const std::vector<IEntityUnit*>& units = m_entity.Units();
    OneOrMore<IEntitySupportRedirect*> obstructions;
    OneOrMore<IGridConnection*> connections;
    for (IEntityUnit* unit : units) {
        const Maybe<IGridConnection> connection = FindTravelObstructionsOrSetPendingDestination(*unit, direction, obstructions);
        if (connection) connections.Add(connection.Get());
    }
    // One obstructed unit holds back the whole entity. If a piece two cells wide has one free cell
    // below it, the claim on that cell is withdrawn too.
    if (obstructions.Any()) {
        for (IEntityUnit* unit : units) unit->TryCancelPendingDestination();
        return false;
    }
    for (IEntityUnit* unit : units) unit->TryConfirmPendingDestination();

    // Support is dropped only now: the units count as leaving, so no piece finds support on them again.
    if (m_entity.Support()) m_entity.Support()->TryRemoveAllSupporting();
    m_entity.Dynamics()->RemoveSupport();

    IEntityPosition& position = m_entity.Position();
    // With several connections, as under a wide piece, none is followed: the travel is a plain one
    // and the tunnel stays as it is.
    const Maybe<IGridConnection> connection = connections.Count() == 1 ? connections.First() : nullptr;
    if (connection && connection->Redirection()) {
        const IEntityUnit& primary = *m_entity.PrimaryUnit();
        position.TryBeginRedirectedTravel(primary.Destination()->Coordinates() - primary.Offset(), direction, connection->Direction());
        return true;
    }
    position.TryBeginTravel(direction);
    if (!connection) return true;
    if (!m_entity.AttachedToGrid()) m_entity.TryAttachToGrid(EntityAttachmentModeEnum::DontAddToGridLocation);
    SetTunnel(connection->Destination()->Tunnel());
    return true;
}

Maybe<IGridConnection> EntityDynamicsFlowBase::FindTravelObstructionsOrSetPendingDestination(
    IEntityUnit& unit, match3::Direction direction, OneOrMore<IEntitySupportRedirect*>& obstructions) const {
    Maybe<IGridConnection> connection;
    if (unit.Location()) {
        connection = unit.Location()->TryGetConnection(direction);
        if (!connection) {
            if (m_allowTravelOffGrid) {
                unit.TrySetDestination(nullptr, true);
            } else {
                obstructions.Add(&m_entity.Grid()->GridEdge());
            }
            return {};
        }
        if (connection->Redirection() && m_entity.MultiUnit()) {  // an entity of several cells is too large to be redirected
            if (!connection->Obstruction()) {
                foundation::LogUtils::ErrorLog(
                    "can't add redirecting grid connection as obstruction because it does not cast to IEntitySupportRedirect");
            }
            obstructions.Add(connection->Obstruction().Get());
            return {};
        }
    }
    const Maybe<IGridLocation> destination = unit.TryGetNeighbourLocation(direction);
    // A connection that leads to no cell lets the unit go on without a destination. That is no
    // obstruction.
    if (!destination) {
        if (connection) unit.TrySetDestination(nullptr, true);
        return connection;
    }
    const auto& leading = m_entity.GetUnitsWithLeadingEdgeInDirection(direction);
    // Units behind the leading edge move into cells that the same entity is leaving: in a piece
    // two cells tall that falls, the upper unit would otherwise be obstructed by the lower one.
    const bool isLeading = std::find(leading.begin(), leading.end(), &unit) != leading.end();
    if (isLeading && destination->GetEntityUnitEntryObstructions(unit, obstructions)) return {};
    unit.TrySetDestination(destination, true);
    return connection;
}

bool EntityDynamicsFlowBase::TryCompleteTravel(Number distance, Number& travelled) {
    IEntityPosition& position = m_entity.Position();
    const auto travel = IGrid::FormatOf(m_entity.Grid()).GetRelativeTravelDistanceAndRateForDirection(position.TravelDirection());
    const Number before = position.TravelProgress();
    // The piece never moves back, even if an obstacle ahead has appeared when the piece was already too near to it.
    const Number progress = Max(before, Min(before + distance * travel.rate, GetMaxProgressAvailableAcrossAllUnits()));
    // With a rate of 0.5 and a step length of 2, a distance of 1 takes the progress from 0.25 to
    // 0.75 and counts as 0.5 * 2 = 1 travelled. If the cell ahead allows just 0.5, only 0.5 is
    // travelled.
    travelled = (progress - before) * travel.distance;
    position.TrySetTravelProgress(progress);
    // The exact comparison works because the limit starts at 1 and Min hands back that same value,
    // not a rounded sum.
    if (progress != 1) return false;
    CompleteTravelOnAllUnits();
    position.TryCompleteTravel();
    return true;
}

Number EntityDynamicsFlowBase::GetMaxProgressAvailableAcrossAllUnits() const {
    Number progress = 1;
    for (const IEntityUnit* unit : m_entity.GetUnitsWithLeadingEdgeInDirection(m_entity.Position().TravelDirection())) {
        // A unit on its way off the board has no destination and sets no limit; among the others
        // the smallest limit counts for the whole piece.
        if (const Maybe<IGridLocation> destination = unit->Destination())
            progress = Min(progress, destination->GetMaxProgressPossibleForIncomingUnit(*unit));
    }
    return progress;
}

void EntityDynamicsFlowBase::CompleteTravelOnAllUnits() {
    for (IEntityUnit* unit : m_entity.Units()) {
        // Exit, entry and promotion build on one another, so a refusal skips the rest for this
        // unit, while the other units carry on.
        if (unit->Location() && !unit->Location()->TryCompleteEntityUnitExit(*unit)) continue;
        if (unit->Destination() && !unit->Destination()->TryCompleteEntityUnitEntry(*unit)) continue;
        unit->TryPromoteDestinationToLocation();
    }
}

}  // namespace match3
