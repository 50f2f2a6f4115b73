/*
 * Finds the folders for lasting files and for the cache; the cache falls back to a place inside
 * the first when the environment names none.
 */
#include "engine/platform/folders.h"

#include <SDL2/SDL_filesystem.h>
#include <cstdlib>
#include <filesystem>

#include "engine/base/log.h"

namespace engine {

namespace {

// Both names are part of the paths below, so changing one makes the game look in another folder
// and miss its earlier files.
constexpr const char* k_company = "Quorvel";
constexpr const char* k_game = "Game";

}  // namespace

std::string PersistentDataFolder() {
    const std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(k_company, k_game), &SDL_free);
    if (!path) throw Error("The folder for the game's data can't be made");
    std::string folder = path.get();
    while (folder.ends_with('/')) folder.pop_back();
    return folder;
}

std::string CacheFolder() {
    const char* home = std::getenv("XDG_CACHE_HOME");
    // A variable that is set but empty counts as missing.
    const std::filesystem::path base =
        home && *home ? std::filesystem::path(home) : std::filesystem::path(PersistentDataFolder()) / "Cache";
    const std::filesystem::path folder = base / k_company / k_game;
    std::filesystem::create_directories(folder);
    return folder.string();
}

}  // namespace engine
