/*
 * Walks virtual trees by lists of names, flattens them into lists, and compares write times on the
 * device with a given moment. GetResource steps down with GetFolder and then asks the folder it
 * has reached; the listing functions pass one growing list through their recursion. The device
 * check stands apart from these and reads the real file system.
 */
#include "kit/content/tree/base_utils.h"

#include <chrono>
#include <filesystem>
#include <fnmatch.h>

#include "kit/content/tree/virtual_utils.h"

namespace content {

namespace fs = std::filesystem;
using engine::Maybe;

namespace {

std::int64_t WrittenAt(const fs::directory_entry& entry) {
    const auto time = std::chrono::file_clock::to_sys(entry.last_write_time()).time_since_epoch();
    // Ticks are 100 nanoseconds long: a file written one second after the Unix epoch gives
    // 1,000,000,000 / 100 = 10,000,000, counted on from the epoch's own ticks.
    const std::int64_t sinceEpoch = std::chrono::duration_cast<std::chrono::nanoseconds>(time).count() / 100;
    return engine::DateTime::k_unixEpochTicks + sinceEpoch;
}

bool HasNewerFile(const fs::path& folder, engine::DateTime time, const std::string& pattern) {
    for (const fs::directory_entry& file : fs::directory_iterator(folder)) {
        if (file.is_directory() || fnmatch(pattern.c_str(), file.path().filename().c_str(), 0) != 0) continue;
        if (WrittenAt(file) > time.ticks) return true;
    }
    return false;
}

}  // namespace

Maybe<VirtualFolderInfo> BaseUtils::GetFolder(Maybe<VirtualFolderInfo> folder, const Parts& parts, int from, int to) {
    if (parts.size() == 1 && parts.front().empty()) return folder;
    const std::size_t end = to < 0 ? parts.size() : static_cast<std::size_t>(to);
    // Ends at the first name that isn't found and then answers nothing. `to` must not exceed the
    // number of parts.
    for (std::size_t i = static_cast<std::size_t>(from); folder && i < end; ++i) folder = folder->GetSubFolder(parts[i]);
    return folder;
}

Maybe<VirtualResourceInfo> BaseUtils::GetResource(Maybe<VirtualFolderInfo> folder, const Parts& parts) {
    // Without this, size - 1 would be -1, which GetFolder takes for the end, and back() would be
    // called on an empty list.
    if (parts.empty()) return nullptr;
    // For a, b, c `to` is 2, so a and b are followed and c is the resource. For a single name it
    // is 0, and `folder` itself is asked.
    folder = GetFolder(folder, parts, 0, static_cast<int>(parts.size()) - 1);
    return folder ? folder->GetResource(parts.back()) : nullptr;
}

std::vector<Maybe<VirtualFolderInfo>> BaseUtils::BuildFolderList(Maybe<VirtualFolderInfo> tip) {
    std::vector<Maybe<VirtualFolderInfo>> folders;
    for (; tip; tip = tip->VirtualParent()) folders.push_back(tip);
    std::reverse(folders.begin(), folders.end());
    return folders;
}

std::vector<Maybe<VirtualFolderInfo>> BaseUtils::GetFolders(const VirtualFolderInfo& folder, bool recursive,
                                                            std::vector<Maybe<VirtualFolderInfo>> list) {
    for (int i = 0; i < folder.IndexedSubFolderCount(); ++i) {
        const Maybe<VirtualFolderInfo> subFolder = folder.GetIndexedSubFolder(i);
        list.push_back(subFolder);
        if (recursive) list = GetFolders(*subFolder, true, std::move(list));
    }
    return list;
}

std::vector<Maybe<VirtualResourceInfo>> BaseUtils::GetResources(const VirtualFolderInfo& folder, bool recursive,
                                                                std::vector<Maybe<VirtualResourceInfo>> list) {
    for (int i = 0; i < folder.IndexedResourceCount(); ++i) list.push_back(folder.GetIndexedResource(i));
    for (int i = 0; recursive && i < folder.IndexedSubFolderCount(); ++i) {
        list = GetResources(*folder.GetIndexedSubFolder(i), true, std::move(list));
    }
    return list;
}

std::string BaseUtils::GetPathString(const VirtualPathInfo& path) {
    std::string text;
    for (int i = 0; i < path.IndexedFolderCount(); ++i) {
        if (i > 0) text += VirtualPathInfo::k_folderSeparator;
        text += path.GetIndexedFolder(i)->Name();
    }
    if (path.VirtualResource()) text.append(VirtualPathInfo::k_folderSeparator).append(path.VirtualResource()->Name());
    return text;
}

bool BaseUtils::IsRecursiveFolderWriteTimeAfter(const std::string& rootPath, engine::DateTime time, std::string_view searchPattern) {
    const std::string pattern(searchPattern);
    std::vector<fs::path> open{rootPath};
    while (!open.empty()) {
        const fs::path folder = std::move(open.back());
        open.pop_back();
        for (const fs::directory_entry& subFolder : fs::directory_iterator(folder)) {
            // is_directory follows links, so they are sorted out separately; one that points back
            // up could otherwise keep the search going in circles.
            if (!subFolder.is_directory() || subFolder.is_symlink()) continue;
            // The folder's own time counts too, because removing a file changes it but leaves no
            // newer file behind.
            if (WrittenAt(subFolder) > time.ticks || HasNewerFile(subFolder.path(), time, pattern)) return true;
            open.push_back(subFolder.path());
        }
    }
    return false;
}

}  // namespace content
