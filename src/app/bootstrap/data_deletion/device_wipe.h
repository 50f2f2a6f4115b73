#pragma once

#include <filesystem>

namespace engine {
class Engine;
}

namespace bootstrap {

// Deletes what lies in the folder, which itself stays. A link is deleted, never followed. What resists is left, and the rest goes
// nevertheless. False when something was left.
bool DeleteDirectory(const std::filesystem::path& folder);

// Deletes all that the game keeps on the device: the player's files, the preferences and the cache. False when a file was left.
bool DeletePersistentData(engine::Engine& engine);

}  // namespace bootstrap
