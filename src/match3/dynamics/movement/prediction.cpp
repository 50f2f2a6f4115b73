/*
 * Works out where and when a falling piece will come to rest, and marks the cells it will occupy.
 * The calculation walks from cell to cell, asking of each one whether it will hold the piece up at
 * the time of arrival. TryPredict runs it on a copy of the speed and passes the result to the
 * entity's units; TrySetPrediction takes over a result found elsewhere. One prediction stands at a
 * time, until TryClearPrediction removes it.
 */
#include "match3/dynamics/movement/prediction.h"

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"

namespace match3 {

namespace {

constexpr Number k_straightTravelDistance = 1;
constexpr Number k_diagonalTravelDistance = 1.41421354f;

Maybe<IGridLocation> Destination(Maybe<IGridConnection> connection) {
    return connection ? connection->Destination() : Maybe<IGridLocation>();
}

}  // namespace

std::optional<PredictionUtils::Rest> PredictionUtils::CalculatePredictedRestingLocationForFlowingUnit(
    Maybe<IGridLocation> location, IEntitySpeed& speed, int collisionFlags, HighPrecisionNumber startTime, Options options) {
    if (!location) return std::nullopt;
    HighPrecisionNumber arrival = startTime;
    HighPrecisionNumber nextArrival = startTime + (options.ignoreDelay ? 0 : speed.FlowDelay());
    // Something that will hold the piece up in its first cell means there is no fall to predict.
    if (!options.ignoreStartLocationCollisions && location->IsSupportPredictedAtTime(collisionFlags, nextArrival)) return std::nullopt;

    // In a straight fall, arrival belongs to the current cell and nextArrival to the one below. At
    // a constant 2 cells per second from time 10, the first call gives 10 and 10.5; after two free
    // cells they are 11 and 11.5, and the piece rests at 11.
    const auto cover = [&](Number distance) {
        arrival = nextArrival;
        nextArrival += speed.CoverDistanceAndGetTimeTaken(distance);
    };
    const auto isFree = [&](Maybe<IGridLocation> cell) { return cell && !cell->IsSupportPredictedAtTime(collisionFlags, nextArrival); };
    // The positive side is tried first; the negative one counts only if that cell is missing,
    // denied or not free.
    const auto findSlide = [&]() -> Maybe<IGridLocation> {
        for (const auto polarity : {EntityCascadePolarityEnum::Positive, EntityCascadePolarityEnum::Negative}) {
            const Maybe<IGridLocation> cell = Destination(location->TryGetCascadeConnection(polarity));
            if (cell && cell->CascadeStatus() == GridLocationCascadeStatusEnum::Permitted && isFree(cell)) return cell;
        }
        return {};
    };

    cover(k_straightTravelDistance);
    // The walk also ends where the flow direction has no connection; the piece then rests in that
    // cell.
    while (const Maybe<IGridConnection> connection = location->TryGetConnection(location->Flow())) {
        const Maybe<IGridLocation> below = connection->Destination();
        const bool isFalling = isFree(below);
        const Maybe<IGridLocation> next = isFalling ? below : findSlide();
        if (!next) break;
        location = next;
        cover(isFalling ? k_straightTravelDistance : k_diagonalTravelDistance);
    }
    return Rest{*location, arrival};
}

bool EntityFlowPrediction::TryPredict() {
    const Maybe<IEntityUnit> primary = m_entity.PrimaryUnit();
    const Maybe<IEntitySupportable> supportable = m_entity.Supportable();
    if (m_predicted || !primary || !supportable || !m_entity.Grid()) return false;
    const bool isTravelling = m_entity.Position().Travelling();
    // The calculation speeds up the object it is given, so it gets the copy and the real speed
    // stays as it is.
    m_speedForPrediction.SetFlowSpeed(m_speed.FlowSpeed());
    const auto rest = PredictionUtils::CalculatePredictedRestingLocationForFlowingUnit(
        isTravelling ? primary->Destination() : primary->Location(), m_speedForPrediction, supportable->SupportableCollisionFlags(),
        m_entity.Grid()->SessionTime(), {.ignoreStartLocationCollisions = !isTravelling, .ignoreDelay = true});
    if (!rest) return false;

    // The path is calculated for the primary unit, and the others keep their places around it. If
    // the primary has offset (1, 0) and rests at (4, 2), the origin is (3, 2).
    const GridCoordinates origin = rest->location.Coordinates() - primary->Offset();
    for (IEntityUnit* unit : m_entity.Units()) {
        if (const Maybe<IGridLocation> cell = m_entity.Grid()->TryGetLocation(origin + unit->Offset())) unit->TrySetPrediction(*cell);
    }
    m_time = rest->time;
    m_predicted = true;
    return true;
}

bool EntityFlowPrediction::TrySetPrediction(IGridLocation& location, HighPrecisionNumber time) {
    // A single cell can't describe where a piece of several units ends up, so those are refused.
    if (m_predicted || m_entity.MultiUnit() || !m_entity.PrimaryUnit()->TrySetPrediction(location)) return false;
    m_time = time;
    m_predicted = true;
    return true;
}

bool EntityFlowPrediction::TryClearPrediction() {
    // The flag falls before the units are told, and a second call does nothing.
    if (!std::exchange(m_predicted, false)) return false;
    for (IEntityUnit* unit : m_entity.Units()) unit->TryClearPrediction();
    return true;
}

}  // namespace match3
