#include "engine/app/folders.h"

#include <SDL2/SDL_error.h>
#include <SDL2/SDL_filesystem.h>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

#include "engine/base/log.h"

namespace engine {

namespace {

constexpr const char* k_company = "Quorvel";
constexpr const char* k_game = "Game";
constexpr const char* k_cache = "Cache";
constexpr const char* k_preferences = "Preferences.json";

std::string PlayersDataFolder() {
    const std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(k_company, k_game), &SDL_free);
    if (!path) throw Error(std::string("The folder for the game's data can't be made: ") + SDL_GetError());
    std::string folder = path.get();
    while (folder.ends_with('/')) folder.pop_back();
    return folder;
}

std::string PlayersCacheFolder(const std::string& dataFolder) {
    const char* home = std::getenv("XDG_CACHE_HOME");
    return home && *home ? std::string(home) + "/" + k_company + "/" + k_game : dataFolder + "/" + k_cache;
}

void MakeFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) throw Error("The game can't keep its data in " + path + ": " + error.message());
}

void ExpectAccess(const std::filesystem::path& path) {
    if (access(path.c_str(), R_OK | W_OK) != 0) throw Error("The game can't use " + path.string() + ": " + std::strerror(errno));
}

}  // namespace

Folders::Folders(const std::string& dataFolder) {
    m_persistentData = dataFolder.empty() ? PlayersDataFolder() : dataFolder + "/" + k_company + "/" + k_game;
    m_cache = dataFolder.empty() ? PlayersCacheFolder(m_persistentData) : m_persistentData + "/" + k_cache;
    MakeFolder(m_persistentData);
    MakeFolder(m_cache);
}

Folders::~Folders() {
    if (m_lock >= 0) close(m_lock);
}

void Folders::Claim(std::initializer_list<const char*> subFolders, int patienceSeconds) {
    ExpectAccess(m_persistentData);
    m_lock = open(m_persistentData.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(patienceSeconds);
    while (flock(m_lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (std::chrono::steady_clock::now() >= end)
            throw Error("The game is running already with the data in " + m_persistentData + ". Close it first.");
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    for (const char* name : subFolders) MakeFolder(m_persistentData + "/" + name);
    for (std::filesystem::recursive_directory_iterator entry(m_persistentData), end; entry != end; ++entry) {
        if (entry->path() == m_cache) {
            entry.disable_recursion_pending();
        } else {
            ExpectAccess(entry->path());
        }
    }
}

std::string Folders::PreferencesFile() const { return m_persistentData + "/" + k_preferences; }

void Folders::DeletePersistentData() const {
    for (const auto& entry : std::filesystem::directory_iterator(m_persistentData)) {
        const std::string name = entry.path().filename().string();
        if (name != k_cache && !name.starts_with(k_preferences)) std::filesystem::remove_all(entry.path());
    }
}

}  // namespace engine
