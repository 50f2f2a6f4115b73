#pragma once

#include <optional>

#include "match3/dynamics/movement/flow.h"
#include "match3/dynamics/movement/speed.h"

namespace match3 {

class PredictionUtils {
public:
    struct Rest {
        IGridLocation& location;
        HighPrecisionNumber time;  // session time
    };
    struct Options {
        bool ignoreStartLocationCollisions = false;
        bool ignoreDelay = false;
    };
    // Where a piece comes to rest that flows from a cell on; none when something holds it up there. The speed moves on
    // with it.
    static std::optional<Rest> CalculatePredictedRestingLocationForFlowingUnit(Maybe<IGridLocation> location, IEntitySpeed& speed,
                                                                               int collisionFlags, HighPrecisionNumber startTime,
                                                                               Options options);
};

// The prediction of a piece that falls at a speed of its own.
class EntityFlowPrediction : public IEntityFlowPrediction {
public:
    EntityFlowPrediction(IEntity& entity, const IEntitySpeed& speed)
        : m_entity(entity), m_speed(speed), m_speedForPrediction(speed.SpeedSettings()) {}

    bool Predicted() const override { return m_predicted; }
    HighPrecisionNumber Time() const override { return m_time; }
    bool TryPredict() override;
    bool TrySetPrediction(IGridLocation& location, HighPrecisionNumber time) override;
    bool TryClearPrediction() override;

private:
    IEntity& m_entity;
    const IEntitySpeed& m_speed;
    IEntitySpeed m_speedForPrediction;
    bool m_predicted = false;
    HighPrecisionNumber m_time = 0;
};

}  // namespace match3
