#include "app/bootstrap/data_deletion/device_wipe.h"

#include <vector>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/app/preferences.h"

namespace bootstrap {

namespace fs = std::filesystem;

bool DeleteDirectory(const fs::path& folder) {
    std::error_code error;
    if (!fs::exists(folder, error)) return !error;

    std::vector<fs::path> entries;
    for (fs::directory_iterator entry(folder, error); !error && entry != fs::directory_iterator(); entry.increment(error)) {
        entries.push_back(entry->path());
    }
    bool isWhole = !error;
    for (const fs::path& entry : entries) {
        if (fs::is_directory(fs::symlink_status(entry, error))) DeleteDirectory(entry);
        fs::remove(entry, error);
        if (!error) continue;
        engine::WriteLog(engine::LogLevel::Warning, "Could not delete " + entry.string() + ": " + error.message());
        isWhole = false;
    }
    return isWhole;
}

bool DeletePersistentData(engine::Engine& engine) {
    // The preferences are emptied and saved first, so that they have nothing left to write when the game ends.
    engine.GetPreferences().DeleteAll();
    engine.GetPreferences().Save();
    engine.GetPreferences().WaitForDevice();

    const bool isCacheGone = DeleteDirectory(engine.GetFolders().Cache());
    return DeleteDirectory(engine.GetFolders().PersistentData()) && isCacheGone;
}

}  // namespace bootstrap
