#pragma once

#include <string>
#include <vector>

namespace engine {

class Engine;

// Loads every asset there is and gathers what the log says about them.
std::vector<std::string> CheckAssets(Engine& engine);

}  // namespace engine
