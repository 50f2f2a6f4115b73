#pragma once

#include <string>

namespace engine {

// The folders that the game may write to; they exist.
class Folders {
public:
    // Makes the folders, for this game alone, below the given one. Without one they lie where the system keeps the player's data
    // and caches.
    explicit Folders(const std::string& dataFolder);
    Folders(const Folders&) = delete;
    Folders& operator=(const Folders&) = delete;
    ~Folders();

    // Takes the player's folder for this game alone, as long as this lives, and makes the named folders in it. Throws, in words
    // for the player, when another game still has it after so many seconds or when anything in it can't be read and written.
    void Claim(std::initializer_list<const char*> subFolders, int patienceSeconds = 0);

    // The folder with the player's progress and settings.
    const std::string& PersistentData() const { return m_persistentData; }
    // Deletes the player's progress and settings, but not the device's preferences and the cache, which are no progress.
    void DeletePersistentData() const;
    std::string PreferencesFile() const;
    // The folder with what can be made or fetched again.
    const std::string& Cache() const { return m_cache; }

private:
    std::string m_persistentData;
    std::string m_cache;
    int m_lock = -1;
};

}  // namespace engine
