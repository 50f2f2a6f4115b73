#pragma once

#include <string>
#include <vector>

namespace board {

class IBoardInfo;

// What the game takes for granted of every board and this one breaks, a sentence for each.
std::vector<std::string> CheckBoard(const IBoardInfo& board);

}  // namespace board
