#pragma once

#include <array>

namespace account {
class GameAccount;
}

namespace board {
class IBoardInfo;
}

namespace world {

// The levels that are played while a board is completed, and its deeds of all tiers.
struct BoardMigrationData {
    int LevelStart;
    int LevelEnd;
    int MaxDeeds;
};

struct MetaProgressMigrationSettings {
    // The entries stand in the order of the boards.
    static constexpr auto BoardMatchLevelStartAndEnd = std::to_array<BoardMigrationData>({{1, 20, 22},
                                                                                          {21, 50, 22},
                                                                                          {51, 110, 44},
                                                                                          {111, 190, 44},
                                                                                          {191, 270, 44},
                                                                                          {271, 390, 66},
                                                                                          {391, 510, 66},
                                                                                          {511, 630, 66},
                                                                                          {631, 750, 66},
                                                                                          {751, 870, 66},
                                                                                          {871, 990, 66},
                                                                                          {991, 1110, 66}});
};

// Players who tried another kind of board game get as many deeds as others have at their level.
class MetaExperimentProgressMigrator {
public:
    static int ConvertDeedsProgress(int board, int matchLevel, int levelStart, int levelEnd, int maxDeeds);
    // Gives the deeds in the order of the tiles, tier by tier. Only a new deed completes a tier on the board, so a full tier is completed
    // here, and of the last one a deed is left to win.
    static void ApplyBoardProgressionToGameAccount(account::GameAccount& account, const board::IBoardInfo& activeBoardInfo,
                                                   int numberOfPropertyDeedCards);
};

}  // namespace world
