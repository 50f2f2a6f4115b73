#include "engine/app/folders.h"

#include <SDL2/SDL_filesystem.h>
#include <cstdlib>
#include <filesystem>

#include "engine/base/log.h"

namespace engine {

namespace {

constexpr const char* k_company = "Quorvel";
constexpr const char* k_game = "Game";

std::string PlayersDataFolder() {
    const std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(k_company, k_game), &SDL_free);
    if (!path) throw Error("The folder for the game's data can't be made");
    std::string folder = path.get();
    while (folder.ends_with('/')) folder.pop_back();
    return folder;
}

std::string PlayersCacheFolder(const std::string& dataFolder) {
    const char* home = std::getenv("XDG_CACHE_HOME");
    return home && *home ? std::string(home) + "/" + k_company + "/" + k_game : dataFolder + "/Cache";
}

}  // namespace

Folders::Folders(const std::string& dataFolder) {
    m_persistentData = dataFolder.empty() ? PlayersDataFolder() : dataFolder;
    m_cache = dataFolder.empty() ? PlayersCacheFolder(m_persistentData) : dataFolder + "/Cache";
    std::filesystem::create_directories(m_persistentData);
    std::filesystem::create_directories(m_cache);
}

}  // namespace engine
