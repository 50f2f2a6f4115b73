#pragma once

#include <string>

namespace content {

struct ZipUtils {
    // Unpacks an archive into a folder that appears when all of it is there, and replaces an earlier one. An entry that
    // would leave the folder is an error, as is a damaged archive; the folder is then as it was before.
    static void Unpack(const std::string& zipPath, const std::string& folderPath);
};

}  // namespace content
