#include "kit/content/tree/base_utils.h"

#include <chrono>
#include <filesystem>
#include <fnmatch.h>

namespace content {

namespace fs = std::filesystem;
using engine::Maybe;

namespace {

std::int64_t WrittenAt(const fs::directory_entry& entry) {
    const auto time = std::chrono::file_clock::to_sys(entry.last_write_time()).time_since_epoch();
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

Maybe<FolderInfo> BaseUtils::GetFolder(Maybe<FolderInfo> folder, const Parts& parts, int from, int to) {
    if (parts.size() == 1 && parts.front().empty()) return folder;
    const std::size_t end = to < 0 ? parts.size() : static_cast<std::size_t>(to);
    for (std::size_t i = static_cast<std::size_t>(from); folder && i < end; ++i) folder = folder->GetSubFolder(parts[i]);
    return folder;
}

Maybe<ResourceInfo> BaseUtils::GetResource(Maybe<FolderInfo> folder, const Parts& parts) {
    if (parts.empty()) return nullptr;
    folder = GetFolder(folder, parts, 0, static_cast<int>(parts.size()) - 1);
    return folder ? folder->GetResource(parts.back()) : nullptr;
}

std::vector<Maybe<FolderInfo>> BaseUtils::BuildFolderList(Maybe<FolderInfo> tip) {
    std::vector<Maybe<FolderInfo>> folders;
    for (; tip; tip = tip->Parent()) folders.push_back(tip);
    std::reverse(folders.begin(), folders.end());
    return folders;
}

std::vector<Maybe<FolderInfo>> BaseUtils::GetFolders(const FolderInfo& folder, bool recursive, std::vector<Maybe<FolderInfo>> list) {
    for (int i = 0; i < folder.IndexedSubFolderCount(); ++i) {
        const Maybe<FolderInfo> subFolder = folder.GetIndexedSubFolder(i);
        list.push_back(subFolder);
        if (recursive) list = GetFolders(*subFolder, true, std::move(list));
    }
    return list;
}

std::vector<Maybe<ResourceInfo>> BaseUtils::GetResources(const FolderInfo& folder, bool recursive, std::vector<Maybe<ResourceInfo>> list) {
    for (int i = 0; i < folder.IndexedResourceCount(); ++i) list.push_back(folder.GetIndexedResource(i));
    for (int i = 0; recursive && i < folder.IndexedSubFolderCount(); ++i) {
        list = GetResources(*folder.GetIndexedSubFolder(i), true, std::move(list));
    }
    return list;
}

std::string BaseUtils::GetPathString(const PathInfo& path) {
    std::string text;
    for (int i = 0; i < path.IndexedFolderCount(); ++i) {
        if (i > 0) text += path.FolderSeparator();
        text += path.GetIndexedFolder(i)->Name();
    }
    if (path.Resource()) text.append(path.FolderSeparator()).append(path.Resource()->Name());
    return text;
}

bool BaseUtils::IsRecursiveFolderWriteTimeAfter(const std::string& rootPath, engine::DateTime time, std::string_view searchPattern) {
    const std::string pattern(searchPattern);
    std::vector<fs::path> open{rootPath};
    while (!open.empty()) {
        const fs::path folder = std::move(open.back());
        open.pop_back();
        for (const fs::directory_entry& subFolder : fs::directory_iterator(folder)) {
            if (!subFolder.is_directory() || subFolder.is_symlink()) continue;
            if (WrittenAt(subFolder) > time.ticks || HasNewerFile(subFolder.path(), time, pattern)) return true;
            open.push_back(subFolder.path());
        }
    }
    return false;
}

}  // namespace content
