#pragma once

#include <functional>
#include <ranges>

#include "rules/match_scene/levels/level_parameters.h"

namespace match_scene {

// A set of difficulties.
enum class LevelDifficultyFlagsEnum : int { None = 0, Relief = 1, Regular = 2, Hard = 4, SuperHard = 8 };

inline bool Contains(LevelDifficultyFlagsEnum supported, LevelDifficultyEnum difficulty) {
    return (static_cast<unsigned>(supported) >> static_cast<unsigned>(difficulty)) & 1;
}

// The variant for the level: of plain data, the last one that is meant for its difficulty.
template <class Variants, class DifficultiesOf>
auto LastThatFits(const Variants& variants, const LevelParameters& level, DifficultiesOf difficultiesOf) {
    engine::Maybe<const std::ranges::range_value_t<Variants>> last;
    for (const auto& variant : variants) {
        if (Contains(static_cast<LevelDifficultyFlagsEnum>(std::invoke(difficultiesOf, variant)), level.difficulty)) last = variant;
    }
    return last;
}

}  // namespace match_scene
