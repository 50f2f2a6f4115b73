#include "engine/app/folders.h"

#include <SDL2/SDL_filesystem.h>
#include <cstdlib>
#include <filesystem>

#include "engine/base/log.h"

namespace engine {

namespace {

constexpr const char* k_company = "Quorvel";
constexpr const char* k_game = "Game";
constexpr const char* k_cache = "Cache";
constexpr const char* k_preferences = "Preferences.json";

std::string PlayersDataFolder() {
    const std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(k_company, k_game), &SDL_free);
    if (!path) throw Error("The folder for the game's data can't be made");
    std::string folder = path.get();
    while (folder.ends_with('/')) folder.pop_back();
    return folder;
}

std::string PlayersCacheFolder(const std::string& dataFolder) {
    const char* home = std::getenv("XDG_CACHE_HOME");
    return home && *home ? std::string(home) + "/" + k_company + "/" + k_game : dataFolder + "/" + k_cache;
}

}  // namespace

Folders::Folders(const std::string& dataFolder) {
    m_persistentData = dataFolder.empty() ? PlayersDataFolder() : dataFolder + "/" + k_company + "/" + k_game;
    m_cache = dataFolder.empty() ? PlayersCacheFolder(m_persistentData) : m_persistentData + "/" + k_cache;
    std::filesystem::create_directories(m_persistentData);
    std::filesystem::create_directories(m_cache);
}

std::string Folders::PreferencesFile() const { return m_persistentData + "/" + k_preferences; }

void Folders::DeletePersistentData() const {
    for (const auto& entry : std::filesystem::directory_iterator(m_persistentData)) {
        const std::string name = entry.path().filename().string();
        if (name != k_cache && name != k_preferences) std::filesystem::remove_all(entry.path());
    }
}

}  // namespace engine
