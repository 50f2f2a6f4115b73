#pragma once

#include <string>

namespace engine {

// The folders that the game may write to; they exist.
class Folders {
public:
    // Below the folder given, or below the player's own data and cache folders when it is empty.
    explicit Folders(const std::string& dataFolder);

    // The player's progress and settings.
    const std::string& PersistentData() const { return m_persistentData; }
    // What can be made or fetched again.
    const std::string& Cache() const { return m_cache; }

private:
    std::string m_persistentData;
    std::string m_cache;
};

}  // namespace engine
