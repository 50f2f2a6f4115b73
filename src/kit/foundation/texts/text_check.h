#pragma once

#include <string>
#include <vector>

namespace engine {

class IFileSource;

}  // namespace engine

namespace foundation {

// Compares the languages' tables with each other, and with the keys that the game's data and program ask for: "Button[Play]".
// Tells what a language lacks, and which texts don't have the same placeholders everywhere.
std::vector<std::string> CheckTexts(const engine::IFileSource& assets, const engine::IFileSource& program);

}  // namespace foundation
