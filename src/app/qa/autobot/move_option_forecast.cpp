/*
 * Reduces a forecast to one weighted sum by which moves are ranked, and to a short text for the
 * log.
 */
#include "app/qa/autobot/move_option_forecast.h"

#include <fmt/core.h>

#include "app/qa/autobot/autobot_settings.h"
#include "engine/base/enum_names.h"

namespace qa {

// With weights of 10 for creating a special, 2 per token and 5 per objective cell, a match of 4
// tokens that creates one and hits 1 objective cell scores 10 + 8 + 5 = 23, less the weighted
// distance.
int MoveOptionForecast::GetScore(const ScoreWeights& weights) const {
    return (IsSpecialCombo ? weights.SpecialCombination : 0) + (IsSpecialActivation ? weights.SpecialActivation : 0) +
           (CreatesSpecial ? weights.SpecialCreation : 0) + weights.RegularTokenMatch * NumRegularTokensMatched +
           weights.ObjectiveProgress * static_cast<int>(affectedObjectives.size()) -
           weights.DistanceToObjectiveModifer * DistanceFromNearestObjective;
}

std::string MoveOptionForecast::GetDescription() const {
    return fmt::format("[X:{} Y:{}] {}{} Objectives: {}", Origin.x, Origin.y, SwapDirection ? engine::EnumName(*SwapDirection) + " " : "",
                       EntityType, affectedObjectives.size());
}

}  // namespace qa
