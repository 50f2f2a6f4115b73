#include "engine/app/folders.h"

#include <filesystem>

#include "engine/platform/folders.h"

namespace engine {

Folders::Folders(const std::string& dataFolder) {
    if (dataFolder.empty()) {
        m_persistentData = PersistentDataFolder();
        m_cache = CacheFolder();
        return;
    }
    m_persistentData = dataFolder;
    m_cache = dataFolder + "/Cache";
    std::filesystem::create_directories(m_cache);
}

}  // namespace engine
