#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/ref.h"

namespace content {

class VirtualFolderInfo;
class VirtualPathInfo;
class VirtualResourceInfo;

// Finds and lists the folders and resources of a virtual tree, and tells whether a folder of the device has changed.
struct BaseUtils {
    using Parts = std::vector<std::string_view>;

    // Follows the folders' names in `parts` from index `from` up to, not including, `to`; -1 stands for the end. A single empty
    // name leads to `folder` itself.
    static engine::Maybe<VirtualFolderInfo> GetFolder(engine::Maybe<VirtualFolderInfo> folder, const Parts& parts, int from = 0,
                                                      int to = -1);
    static engine::Maybe<VirtualResourceInfo> GetResource(engine::Maybe<VirtualFolderInfo> folder, const Parts& parts);

    // The folders on the way from the root down to the tip.
    static std::vector<engine::Maybe<VirtualFolderInfo>> BuildFolderList(engine::Maybe<VirtualFolderInfo> tip);
    // The folders below a folder. Each is followed by what lies below it.
    static std::vector<engine::Maybe<VirtualFolderInfo>> GetFolders(const VirtualFolderInfo& folder, bool recursive,
                                                                    std::vector<engine::Maybe<VirtualFolderInfo>> list = {});
    static std::vector<engine::Maybe<VirtualResourceInfo>> GetResources(const VirtualFolderInfo& folder, bool recursive,
                                                                        std::vector<engine::Maybe<VirtualResourceInfo>> list = {});
    static std::string GetPathString(const VirtualPathInfo& path);

    // Whether a folder below the path, or a file in one whose name fits the pattern ("*.json"), was written later.
    static bool IsRecursiveFolderWriteTimeAfter(const std::string& rootPath, engine::DateTime time, std::string_view searchPattern);
};

}  // namespace content
