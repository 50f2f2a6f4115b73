#pragma once

#include "engine/base/ordered.h"
#include "kit/content/tree/virtual_resource_info.h"

namespace content {

// What a merge does with a name that exists already.
enum class VirtualConflictMode {
    PrioritizeIncoming,   // of equals the newcomer is stronger
    PrioritizeExisting,   // of equals the newcomer is weaker, unless the equal one is visible
    FailOnEqualPriority,  // equals are an error
    FailOnExisting        // every name that exists already is an error
};

// A folder of the virtual tree, or of a smaller tree that is merged into it.
class VirtualFolderInfo {
public:
    // A chain of records this long is taken for an endless one.
    static constexpr int k_hidingInfiniteLoopBreakerThreshold = 100;

    engine::OrderedMap<std::string, std::unique_ptr<VirtualFolderInfo>> VirtualSubFolders;
    // The visible record of each name.
    engine::OrderedMap<std::string, std::shared_ptr<VirtualResourceInfo>> VirtualResources;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    const std::string& FileSystemPath() const { return m_fileSystemPath; }
    void SetFileSystemPath(std::string path) { m_fileSystemPath = std::move(path); }
    engine::Maybe<VirtualFolderInfo> VirtualParent() const { return m_virtualParent; }

    // An index out of range and an unknown name answer nothing.
    int IndexedResourceCount() const { return VirtualResources.Count(); }
    engine::Maybe<VirtualResourceInfo> GetIndexedResource(int index) const;
    std::vector<std::string> GetResourceNames() const;
    engine::Maybe<VirtualResourceInfo> GetResource(std::string_view name) const;
    int IndexedSubFolderCount() const { return VirtualSubFolders.Count(); }
    engine::Maybe<VirtualFolderInfo> GetIndexedSubFolder(int index) const;
    std::vector<std::string> GetSubFolderNames() const;
    engine::Maybe<VirtualFolderInfo> GetSubFolder(std::string_view name) const;
    bool Empty() const { return VirtualResources.empty() && VirtualSubFolders.empty(); }

    // Makes a folder below this one, or answers the one of that name.
    VirtualFolderInfo& AddSubFolder(std::string_view name);

    // Takes in another tree. False when a record had to stay out; other clashes are errors and end the merge where it
    // stands. A test answers and reports the same and changes nothing.
    bool Merge(engine::Maybe<VirtualFolderInfo> mergeIn, VirtualConflictMode mode, bool test);
    // Takes in all of another tree or, when something in it clashes, nothing.
    bool TestAndMerge(engine::Maybe<VirtualFolderInfo> mergeIn, VirtualConflictMode mode);
    // Takes out the records that the packs of the given tree supplied, wherever they stand; what they hid appears.
    bool Remove(engine::Maybe<VirtualFolderInfo> removeIn, bool test);

    std::string GetStructureString(const std::string& tab, bool resources, bool folders, bool recurse) const;

private:
    bool MergeResource(const std::string& name, const std::shared_ptr<VirtualResourceInfo>& incoming, VirtualConflictMode mode, bool test);
    bool MergeBehind(VirtualResourceInfo& visible, const std::shared_ptr<VirtualResourceInfo>& incoming, VirtualConflictMode mode,
                     bool test);
    bool RemoveResource(const std::string& name, const std::string& pack, bool test);
    bool RemoveSubFolder(const std::string& name, VirtualFolderInfo& removed, bool test);

    std::string m_name;
    std::string m_fileSystemPath;
    engine::Maybe<VirtualFolderInfo> m_virtualParent;
};

}  // namespace content
