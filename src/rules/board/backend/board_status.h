#pragma once

#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace board {

// The account's logs that hold a board's history.
struct BoardActionHistoryLogIds {
    static constexpr const char* TileInteractions = "TileInteractionLog";
    static constexpr const char* ChanceCards = "ChanceCardActivityLog";
    static constexpr const char* TreasureCrateCards = "TreasureCrateActivityLog";
    static constexpr const char* RailwayCards = "RailwayCardActivityLog";
};

using ActivityCounts = engine::OrderedMap<std::string, int>;

// How often the token has stopped on each type of tile, by its name, and each card has been drawn, by its id.
struct BoardActionHistory {
    ActivityCounts TileInteractions;
    ActivityCounts ChanceCards;
    ActivityCounts TreasureCrateCards;
    ActivityCounts RailwayCards;
};

struct BoardGroupStatus {
    std::string GroupId;  // the name of the group's colour
    int Level = 0;
    bool IsOwnedAtCurrentLevel = false;
};

struct BoardPropertyStatus {
    std::string PropertyId;
    int Level = 0;
    bool IsIndividuallyOwnedAtCurrentLevel = false;  // whether the player holds the deed itself, whatever is noted of its group
    std::string GroupId;
};

// The board in play as the backend knows it.
struct BoardStatus {
    std::string BoardId;
    int BoardIndex = 0;  // the index in the player's save, on the end-of-content board, too
    bool HadCompletedAllBoards = false;
    int DuplicatePropertyCount = 0;
    int CurrentTileIndex = 0;
    int BoardLevel = 0;
    int TotalPropertiesOwnedAtAllLevels = 0;
    engine::List<BoardGroupStatus> Groups;
    engine::List<BoardPropertyStatus> Properties;
    BoardActionHistory ActionHistory;
};

}  // namespace board
