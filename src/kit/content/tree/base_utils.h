#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/ref.h"

namespace content {

class ResourceInfo;

// A folder of any tree of folders and resources.
class FolderInfo {
public:
    virtual ~FolderInfo() = default;

    virtual const std::string& Name() const = 0;
    virtual void SetName(std::string name) = 0;
    virtual const std::string& FileSystemPath() const = 0;
    virtual void SetFileSystemPath(std::string path) = 0;
    virtual engine::Maybe<FolderInfo> Parent() const = 0;
    // A folder of another kind of tree counts as none.
    virtual void SetParent(engine::Maybe<FolderInfo> parent) = 0;

    // An index out of range and an unknown name answer nothing.
    virtual int IndexedResourceCount() const = 0;
    virtual engine::Maybe<ResourceInfo> GetIndexedResource(int index) const = 0;
    virtual std::vector<std::string> GetResourceNames() const = 0;
    virtual engine::Maybe<ResourceInfo> GetResource(std::string_view name) const = 0;
    virtual int IndexedSubFolderCount() const = 0;
    virtual engine::Maybe<FolderInfo> GetIndexedSubFolder(int index) const = 0;
    virtual std::vector<std::string> GetSubFolderNames() const = 0;
    virtual engine::Maybe<FolderInfo> GetSubFolder(std::string_view name) const = 0;
};

class ResourceInfo {
public:
    virtual ~ResourceInfo() = default;

    virtual const std::string& Name() const = 0;
    virtual void SetName(std::string name) = 0;
    virtual const std::string& FileSystemPath() const = 0;
    virtual void SetFileSystemPath(std::string path) = 0;
    virtual engine::Maybe<FolderInfo> Folder() const = 0;
    virtual void SetFolder(engine::Maybe<FolderInfo> folder) = 0;
};

// The folders from a root down to a folder or a resource.
class PathInfo {
public:
    virtual ~PathInfo() = default;

    virtual const std::string& FileSystemPath() const = 0;
    virtual void SetFileSystemPath(std::string path) = 0;
    virtual int IndexedFolderCount() const = 0;
    virtual engine::Maybe<FolderInfo> GetIndexedFolder(int index) const = 0;
    virtual engine::Maybe<FolderInfo> Root() const = 0;
    virtual engine::Maybe<ResourceInfo> Resource() const = 0;
    virtual void SetResource(engine::Maybe<ResourceInfo> resource) = 0;
    virtual std::string_view FolderSeparator() const = 0;
};

// What can be asked of every such tree.
struct BaseUtils {
    using Parts = std::vector<std::string_view>;

    // Walks down the parts from `from` up to, not including, `to`; -1 stands for their end. One empty part is the folder.
    static engine::Maybe<FolderInfo> GetFolder(engine::Maybe<FolderInfo> folder, const Parts& parts, int from = 0, int to = -1);
    static engine::Maybe<ResourceInfo> GetResource(engine::Maybe<FolderInfo> folder, const Parts& parts);

    // From the root down to the tip.
    static std::vector<engine::Maybe<FolderInfo>> BuildFolderList(engine::Maybe<FolderInfo> tip);
    // Each folder is followed by what lies below it.
    static std::vector<engine::Maybe<FolderInfo>> GetFolders(const FolderInfo& folder, bool recursive,
                                                             std::vector<engine::Maybe<FolderInfo>> list = {});
    static std::vector<engine::Maybe<ResourceInfo>> GetResources(const FolderInfo& folder, bool recursive,
                                                                 std::vector<engine::Maybe<ResourceInfo>> list = {});
    static std::string GetPathString(const PathInfo& path);

    // Whether a folder below the path, or a file in one whose name fits the pattern ("*.json"), was written later.
    static bool IsRecursiveFolderWriteTimeAfter(const std::string& rootPath, engine::DateTime time, std::string_view searchPattern);
};

}  // namespace content
