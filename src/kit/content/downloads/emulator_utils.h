#pragma once

#include <string>

namespace content {

// Folders for what tools write on this machine.
struct EmulatorUtils {
    // The folder in which the path stands exists afterwards.
    static std::string CreateAndGetAbsolutePath(const std::string& relativePath);
    static void CreateFolderStructure(const std::string& absolutePath);
};

}  // namespace content
