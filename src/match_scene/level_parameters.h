#pragma once

namespace match_scene {

enum class LevelDifficultyEnum { Relief, Regular, Hard, SuperHard };

// What is known of a level before it is played.
struct LevelParameters {
    LevelDifficultyEnum difficulty = LevelDifficultyEnum::Regular;
};

}  // namespace match_scene
