#pragma once

#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "match3/core/grid/grid_coordinates.h"

namespace qa {

struct ScoreWeights;

// What a move is expected to do. Nothing is played for that: the engine knows the match, and the settings know the special pieces.
struct MoveOptionForecast {
    bool IsSpecialCombo = false;
    bool IsSpecialActivation = false;
    bool CreatesSpecial = false;
    int NumRegularTokensMatched = 0;
    int DistanceFromNearestObjective = 0;  // 0 also when the board has no objective left
    match3::GridCoordinates Origin;        // the cell of the piece that is moved or pressed
    std::string EntityType;
    std::optional<match3::Direction> SwapDirection;  // none for a press
    engine::OrderedSet<match3::GridCoordinates> affectedObjectives;

    int GetScore(const ScoreWeights& weights) const;
    std::string GetDescription() const;
};

}  // namespace qa
