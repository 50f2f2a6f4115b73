#pragma once

#include <string>
#include <vector>

namespace board {

class IBoardInfo;

// The rules for boards that this board breaks, a sentence for each.
std::vector<std::string> CheckBoard(const IBoardInfo& board);

}  // namespace board
