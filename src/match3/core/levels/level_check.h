#pragma once

#include <string>
#include <vector>

namespace match3 {

class LevelData;
class MatchContent;

// What would spoil a level that reads well: types and goals that don't exist, pieces that others bury. One line for each fault, with
// its place. The level's board is set up for that, as when it is played.
std::vector<std::string> FindProblems(const MatchContent& content, const LevelData& level);

}  // namespace match3
