#pragma once

#include "kit/content/tree/base_utils.h"
#include "kit/content/tree/virtual_folder_info.h"

namespace content {

class ContentAbstractionSystem;

// A path of the virtual tree as the folders from its root down. One made from a text owns its folders.
class VirtualPathInfo {
public:
    static constexpr std::string_view k_folderSeparator = "/";

    explicit VirtualPathInfo(engine::Maybe<VirtualFolderInfo> tip);
    explicit VirtualPathInfo(VirtualResourceInfo& resource);

    const std::string& FileSystemPath() const { return m_fileSystemPath; }
    void SetFileSystemPath(std::string path) { m_fileSystemPath = std::move(path); }
    int IndexedFolderCount() const { return static_cast<int>(m_virtualFolders.size()); }
    engine::Maybe<VirtualFolderInfo> GetIndexedFolder(int index) const;
    engine::Maybe<VirtualFolderInfo> VirtualRoot() const;
    engine::Maybe<VirtualResourceInfo> VirtualResource() const { return m_virtualResource; }

private:
    friend struct VirtualUtils;

    std::string m_fileSystemPath;
    std::vector<engine::Maybe<VirtualFolderInfo>> m_virtualFolders;
    engine::Maybe<VirtualResourceInfo> m_virtualResource;
    std::shared_ptr<VirtualFolderInfo> m_ownRoot;
};

struct VirtualUtils {
    // The parts between a path's separators; empty parts are kept.
    static BaseUtils::Parts SplitVirtualPath(std::string_view path);

    static bool CanLoadVirtualResourceTypeAsAsset(const VirtualResourceInfo& resource);
    static bool CanLoadVirtualResourceTypeAsData(const VirtualResourceInfo& resource);
    static bool CanLoadExtensionAsTextAsset(std::string_view extension);
    static std::string_view GetSymbolForVirtualResourceType(VirtualResourceType type);

    // Has the game's own templates, records and data serve again where packs have put others over them: one of these may look sound and be
    // why something essential fails. False when there are no others.
    static bool ReturnToOwnFiles(ContentAbstractionSystem& files);

    // Makes the folders of a path and, where one is meant, its resource, for the caller to fill in and merge.
    static VirtualPathInfo CreateSkeletonVirtualResourcePathFromString(std::string_view path, bool isResource);
};

}  // namespace content
