#pragma once

#include <string>

namespace content {

// Folders for what tools write on this machine.
struct EmulatorUtils {
    // The absolute path of a file. Its folder is made when it is missing.
    static std::string CreateAndGetAbsolutePath(const std::string& relativePath);
    static void CreateFolderStructure(const std::string& absolutePath);
};

}  // namespace content
