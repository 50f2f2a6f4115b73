#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A whole file's bytes; none when there is no such file or it can't be read.
std::optional<std::string> ReadFile(const std::string& path);

// Replaces the whole file at once: after a crash either the old or the new bytes are there. They are on disk when this returns; throws when
// that fails.
void WriteFile(const std::string& path, std::string_view bytes);

// What lies directly in a folder, by name; nothing when there is no such folder.
struct FolderListing {
    std::vector<std::string> folders, files;

    explicit FolderListing(const std::string& folder);
};

}  // namespace engine
