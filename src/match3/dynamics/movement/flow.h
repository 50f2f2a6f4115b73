#pragma once

#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IEntity;
class IGridLocation;
class IGridTunnel;

enum class FlowResultEnum { IsSupported, TravelCompleted, TravelIncomplete, TravelFlowLocked };

// Where and when a falling piece will come to rest.
class IEntityFlowPrediction {
public:
    virtual ~IEntityFlowPrediction() = default;
    virtual bool Predicted() const = 0;
    virtual HighPrecisionNumber Time() const = 0;  // session time
    virtual bool TryPredict() = 0;
    // Takes over a prediction from a spawner that knows it already.
    virtual bool TrySetPrediction(IGridLocation& location, HighPrecisionNumber time) = 0;
    virtual bool TryClearPrediction() = 0;
};

// Moves a piece across the board, one cell step after the other.
class IEntityFlow {
public:
    virtual ~IEntityFlow() = default;

    virtual IEntity& Entity() const = 0;
    virtual match3::Direction Direction() const = 0;
    virtual Maybe<IEntityFlowPrediction> Prediction() = 0;
    virtual Number DistanceFlowed() const = 0;  // in cells, since this flow was made
    virtual void SetDistanceFlowed(Number distance) = 0;
    virtual Maybe<IGridTunnel> Tunnel() const = 0;
    virtual void SetTunnel(Maybe<IGridTunnel> tunnel) = 0;

    struct Flowed {
        FlowResultEnum result;
        Number travelled;
    };
    virtual Flowed Flow(Number distance, bool deferSupport) = 0;

    Listeners<GridCoordinates> BeganTravelToGridCoordinatesEvent;
    Listeners<GridCoordinates> CompletedTravelToGridCoordinatesEvent;
};

}  // namespace match3
