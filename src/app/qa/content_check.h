#pragma once

#include <string>
#include <vector>

namespace engine {
class Assets;
class IFileSource;
}  // namespace engine

namespace qa {

// What is wrong with the files that change the game without its program: one line for each fault, with its file, its place and what was
// expected there. In play most of these faults would pass without a word. `offered` is what the stand-in server offers, and `program` the
// program's sources, in which the names of screens and kinds stand.
std::vector<std::string> CheckLevels(engine::Assets& assets);
// Also that whatever is sold has its price in the store and can be given to the player.
std::vector<std::string> CheckSettings(engine::Assets& assets, const engine::IFileSource& offered);
std::vector<std::string> CheckExperiments(engine::Assets& assets);
std::vector<std::string> CheckTutorial(engine::Assets& assets, const engine::IFileSource& program);
// Live events and remote settings.
std::vector<std::string> CheckOffered(const engine::IFileSource& offered, const engine::IFileSource& program);

}  // namespace qa
