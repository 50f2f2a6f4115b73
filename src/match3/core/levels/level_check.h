#pragma once

#include <string>
#include <vector>

namespace match3 {

class LevelData;
class MatchContent;

// Finds what spoils a level that reads well, each fault with its place: names that the game doesn't know, pieces that lie under others. The
// level is played once for that; what it logs is a fault, too.
std::vector<std::string> FindProblems(const MatchContent& content, const LevelData& level);

}  // namespace match3
