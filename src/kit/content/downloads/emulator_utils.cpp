/*
 * Makes a path absolute, based on the current working directory, and creates its missing parent
 * folders, but not the file itself.
 */
#include "kit/content/downloads/emulator_utils.h"

#include <filesystem>

namespace content {

namespace fs = std::filesystem;

std::string EmulatorUtils::CreateAndGetAbsolutePath(const std::string& relativePath) {
    const std::string path = fs::absolute(relativePath);
    CreateFolderStructure(path);
    return path;
}

void EmulatorUtils::CreateFolderStructure(const std::string& absolutePath) { fs::create_directories(fs::path(absolutePath).parent_path()); }

}  // namespace content
