#pragma once

#include "kit/content/tree/virtual_folder_info.h"

namespace content {

// A path of the virtual tree as the folders from its root down. One made from a text owns its folders.
class VirtualPathInfo : public PathInfo {
public:
    explicit VirtualPathInfo(engine::Maybe<VirtualFolderInfo> tip);
    explicit VirtualPathInfo(VirtualResourceInfo& resource);

    const std::string& FileSystemPath() const override { return m_fileSystemPath; }
    void SetFileSystemPath(std::string path) override { m_fileSystemPath = std::move(path); }
    int IndexedFolderCount() const override { return static_cast<int>(m_virtualFolders.size()); }
    engine::Maybe<FolderInfo> GetIndexedFolder(int index) const override;
    engine::Maybe<FolderInfo> Root() const override { return VirtualRoot(); }
    engine::Maybe<VirtualFolderInfo> VirtualRoot() const;
    engine::Maybe<ResourceInfo> Resource() const override { return m_virtualResource; }
    void SetResource(engine::Maybe<ResourceInfo> resource) override {
        m_virtualResource = dynamic_cast<VirtualResourceInfo*>(resource.Get());
    }
    engine::Maybe<VirtualResourceInfo> VirtualResource() const { return m_virtualResource; }
    std::string_view FolderSeparator() const override { return "/"; }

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

    // Makes the folders of a path and, where one is meant, its resource, for the caller to fill in and merge.
    static VirtualPathInfo CreateSkeletonVirtualResourcePathFromString(std::string_view path, bool isResource);
};

}  // namespace content
