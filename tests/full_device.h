#pragma once

#include <filesystem>
#include <vector>

#include "temp_folder.h"

// While this object lives, the game can't write any of the files that it has on that device.
class FullDevice {
public:
    explicit FullDevice(const TempFolder& device) {
        std::vector<std::filesystem::path> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(device.Path())) {
            if (entry.is_regular_file() && entry.path().extension() != ".new") files.push_back(entry.path());
        }
        // The game writes a new version under a temporary name first. Folders with these names make that fail.
        for (const std::filesystem::path& file : files) {
            for (const std::filesystem::path& filling :
                 {std::filesystem::path(file) += ".new.new", std::filesystem::path(file).replace_extension(".staging.ds.new")}) {
                if (std::filesystem::create_directory(filling, m_ignored)) m_fillings.push_back(filling);
            }
        }
    }
    ~FullDevice() {
        for (const std::filesystem::path& filling : m_fillings) std::filesystem::remove(filling, m_ignored);
    }

private:
    std::error_code m_ignored;
    std::vector<std::filesystem::path> m_fillings;
};
