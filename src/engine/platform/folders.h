#pragma once

#include <string>

namespace engine {

// Where the device lets the game keep files between runs; made when it is missing, without a slash at the end.
std::string PersistentDataFolder();

// For files that the device may delete when it runs short of space.
std::string CacheFolder();

}  // namespace engine
