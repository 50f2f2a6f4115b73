#pragma once

#include <algorithm>
#include <filesystem>
#include <vector>

namespace content {

// What lies directly in a folder of the device, by name.
struct FolderListing {
    std::vector<std::filesystem::path> folders, files;

    explicit FolderListing(const std::filesystem::path& folder) {
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            (entry.is_directory() ? folders : files).push_back(entry.path());
        std::sort(folders.begin(), folders.end());
        std::sort(files.begin(), files.end());
    }
};

}  // namespace content
