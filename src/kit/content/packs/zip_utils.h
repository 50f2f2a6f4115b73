#pragma once

#include <string>
#include <vector>

namespace content {

struct ZipUtils {
    // Unpacks an archive into a folder that appears when all of it is there, and replaces an earlier one. An entry that
    // would leave the folder is an error, as is a damaged archive; the folder is then as it was before.
    static void Unpack(const std::string& zipPath, const std::string& folderPath);
    // Unpacks straight into the folder, where a damaged archive leaves what came before the damage. Answers the entries that it has passed
    // over: those that would leave the folder, and the one with the reserved name.
    static std::vector<std::string> UnpackWhatStaysInside(const std::string& zipPath, const std::string& folderPath,
                                                          const std::string& reservedName);
};

}  // namespace content
