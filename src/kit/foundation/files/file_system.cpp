/*
 * Carries out file operations below a root folder with std::filesystem and a few POSIX calls.
 * Relative paths are joined to the root and checked by CheckedPath; operations that change
 * something then go through Resolve, which first waits for the device, while reading a file goes
 * through ResolveToRead, which waits for that file alone. Derived classes supply these waits,
 * which do nothing here. Contents are written in the order write, sync, close, and large files are
 * read in blocks.
 */
#include "kit/foundation/files/file_system.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <optional>
#include <unistd.h>

#include "engine/platform/new_file.h"
#include "kit/foundation/files/digest.h"

namespace foundation {

using engine::FailOnFile;
using engine::NewFile;
namespace fs = std::filesystem;

namespace {

constexpr std::size_t k_blockSize = 64 * 1024;

// Hands the rest of the stream on, block by block.
template <class Use>
void ForEachBlock(std::istream& stream, Use use) {
    std::string block(k_blockSize, '\0');
    // The last read usually falls short and fails, yet its bytes count, hence the look at gcount.
    // A stream of 150,000 bytes comes as 65,536, 65,536 and 18,928. An empty stream gives no
    // block.
    while (stream.read(block.data(), static_cast<std::streamsize>(block.size())) || stream.gcount() > 0) {
        use(std::string_view(block.data(), static_cast<std::size_t>(stream.gcount())));
    }
    // Reaching the end also sets the fail bit, so only the bad bit tells a real read error.
    if (stream.bad()) throw engine::Error("The stream broke off");
}

std::ifstream OpenToRead(const std::string& path) {
    std::ifstream stream;
    // The stream would open a folder, too, and then read it as if it were an empty file.
    if (fs::is_directory(path)) {
        errno = EISDIR;
    } else {
        stream.open(path, std::ios::binary);
    }
    if (!stream.is_open()) FailOnFile(path, "read");
    return stream;
}

// The wanted entries that lie directly in the folder, sorted by name.
template <class Test>
std::vector<std::string> ListFolder(const std::string& folder, Test isWanted) {
    // Gathering everything first lets callers delete entries without disturbing the iteration, and
    // sorting makes the order independent of the device.
    std::vector<std::string> found;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (isWanted(entry)) found.push_back(FileSystem::SanitisePath(entry.path().native()));
    }
    std::sort(found.begin(), found.end());
    return found;
}

}  // namespace

// The result tells two cases apart: nullopt means there is no file, an empty string that it is
// empty or its bytes are lost. Other errors pass through to the caller.
std::optional<std::string> IFileSystem::TryLoadFile(std::string_view relativePath) const {
    try {
        return LoadIfThere(relativePath);
    } catch (const engine::LostBytes& error) {
        engine::WriteLog(engine::LogLevel::Error, error.what());
        return "";
    }
}

std::string FileSystem::SanitisePath(std::string_view path) {
    std::string sanitised(path);
    std::replace(sanitised.begin(), sanitised.end(), '\\', '/');
    return sanitised;
}

std::string FileSystem::CombinePath(std::string_view base, std::string_view path) {
    // No separator is added here, so GetPath("") gives the root as it was set.
    if (path.empty()) return SanitisePath(base);
    if (base.empty() || path.starts_with('/')) return SanitisePath(path);
    return SanitisePath(std::string(base) + (base.ends_with('/') ? "" : "/") + std::string(path));
}

// Works on the text alone, from the current folder if the path is relative: "/a/./b/../c" becomes
// "/a/c", whether or not it exists.
std::string FileSystem::GetFullPath(std::string_view path) { return fs::absolute(SanitisePath(path)).lexically_normal(); }
// Only the last extension goes: "a.tar.gz" gives "a.tar", and GetFileExtension gives ".gz". A
// leading point starts no extension, so ".hidden" stays whole.
std::string FileSystem::GetFileNameWithoutExtension(std::string_view filePath) { return fs::path(SanitisePath(filePath)).stem(); }
std::string FileSystem::GetDirectoryName(std::string_view filePath) { return fs::path(SanitisePath(filePath)).parent_path(); }
std::string FileSystem::GetFileNameFromPath(std::string_view path) { return fs::path(SanitisePath(path)).filename(); }
std::string FileSystem::GetFileExtension(std::string_view path) { return fs::path(SanitisePath(path)).extension(); }

std::string FileSystem::GetPath(std::string_view relativePath) const { return CombinePath(m_persistentDataPath, relativePath); }

std::string FileSystem::Resolve(std::string_view relativePath) const {
    WaitForDevice();
    return CheckedPath(relativePath);
}

std::string FileSystem::ResolveToRead(std::string_view relativePath) const {
    const std::string path = CheckedPath(relativePath);
    WaitForFile(path);
    return path;
}

std::string FileSystem::CheckedPath(std::string_view relativePath) const {
    const std::string path = GetPath(relativePath);
    if (m_persistentDataPath.empty()) return path;
    // Both paths are normalised first, so "a/../b" passes. Below "/data/app", the path "../x"
    // becomes "/data/x", which is "../x" from the root and is refused. An absolute path passes if
    // it lies below the root.
    const fs::path fromRoot = fs::path(GetFullPath(path)).lexically_relative(GetFullPath(m_persistentDataPath));
    // Comparing the whole first component keeps names such as "..a" allowed.
    if (fromRoot.empty() || *fromRoot.begin() == "..")
        throw engine::Error("The path leads out of its folder: " + std::string(relativePath));
    return path;
}

std::string FileSystem::ConvertToRelativePath(std::string_view absolutePath) const {
    const std::string root = GetPath("") + "/";
    std::string path(absolutePath);
    // The search goes on at the same index because the erased text has moved the rest up. With the
    // root "/data", "/data/a/b.txt" becomes "a/b.txt"; a path without the root stays as it is.
    for (std::size_t at = path.find(root); at != path.npos; at = path.find(root, at)) path.erase(at, root.size());
    return path;
}

std::vector<std::string> FileSystem::GetAllFilesRecursively(std::string_view absoluteFolder) const {
    WaitForDevice();
    std::vector<std::string> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(absoluteFolder)) {
        if (!entry.is_directory()) files.push_back(SanitisePath(entry.path().native()));
    }
    std::sort(files.begin(), files.end());
    return files;
}

bool FileSystem::FileExists(std::string_view relativePath) const {
    const std::string path = ResolveToRead(relativePath);
    return fs::exists(path) && !fs::is_directory(path);
}

void FileSystem::DeleteFile(std::string_view relativePath) {
    const std::string path = Resolve(relativePath);
    if (unlink(path.c_str()) == 0) return;
    // ENOENT also comes when a folder on the way is missing, so the parent folder decides whether
    // this counts as done. The errno test must come first, before another call can change it.
    const bool isMissing = errno == ENOENT && fs::is_directory(fs::path(path).parent_path());
    if (!isMissing) FailOnFile(path, "delete");
}

void FileSystem::MoveFile(std::string_view source, std::string_view destination) {
    if (fs::exists(Resolve(destination))) throw engine::Error("There is a file already: " + std::string(destination));
    MoveFileAndOverwrite(source, destination);
}

void FileSystem::MoveFileAndOverwrite(std::string_view source, std::string_view destination) {
    // A rename within one file system replaces the destination in a single step, which keeps the
    // promise that it is the old file or the new one.
    fs::rename(Resolve(source), Resolve(destination));
}

void FileSystem::CopyFileAndOverwrite(std::string_view source, std::string_view destination) {
    fs::copy_file(Resolve(source), Resolve(destination), fs::copy_options::overwrite_existing);
}

void FileSystem::CreateDirectory(std::string_view relativePath) { fs::create_directories(Resolve(relativePath)); }
bool FileSystem::DirectoryExists(std::string_view relativePath) const { return fs::is_directory(Resolve(relativePath)); }

void FileSystem::DeleteDirectory(std::string_view relativePath) {
    // The count includes the folder itself, so an empty folder gives 1 and 0 means that nothing
    // was there.
    if (fs::remove_all(Resolve(relativePath)) == 0) throw engine::Error("There is no such folder: " + std::string(relativePath));
}

// The folder and the callbacks are taken by value because the coroutine still needs them after a
// pause, when the caller's own may be gone.
engine::Task<> FileSystem::DeleteFilteredFilesInDirectory(std::string relativeFolder, FilterFileNameAndPath filter, YieldCall yieldCall) {
    for (const std::string& file : ListFolder(Resolve(relativeFolder), [](const auto& entry) { return !entry.is_directory(); })) {
        // an error with one file is logged, and the others are deleted all the same
        if (filter(GetFileNameFromPath(file), file)) engine::Guarded(file, [&] { fs::remove(file); });
        if (yieldCall) co_await yieldCall();
    }
}

engine::Task<> FileSystem::DeleteFilteredDirectoriesInDirectory(std::string relativeFolder, FilterPath filter, YieldCall yieldCall) {
    for (const std::string& folder : ListFolder(Resolve(relativeFolder), [](const auto& entry) { return entry.is_directory(); })) {
        // The filter gets the full path, and a folder it picks goes with everything in it. An
        // error is logged and the loop goes on, as with files.
        if (filter(folder)) engine::Guarded(folder, [&] { fs::remove_all(folder); });
        if (yieldCall) co_await yieldCall();
    }
}

std::string FileSystem::CalculateFileChecksum(std::string_view relativePath) const {
    std::ifstream stream = OpenToRead(ResolveToRead(relativePath));
    Md5 md5;
    // Only one block is in memory at a time, so large files can be summed up, too.
    ForEachBlock(stream, [&](std::string_view block) { md5.Add(block); });
    return HexText(md5.Finish());
}

// The path is used as given, without the root, and no missing folder is made.
void FileSystem::CopyStreamToPath(std::istream& stream, std::string_view absolutePath) {
    const std::string path(absolutePath);
    NewFile file(path);
    ForEachBlock(stream, [&](std::string_view block) { file.Write(block); });
    file.Sync();
    file.Close();
}

void UnencryptedFileSystem::SaveFile(std::string_view relativePath, std::string_view bytes) {
    const std::string path = Resolve(relativePath);
    engine::MakeFolderOf(path);
    NewFile file(path);
    file.Write(bytes);
    // Syncing before closing is what lets callers rely on the bytes being on the device once this
    // returns.
    file.Sync();
    file.Close();
}

std::string UnencryptedFileSystem::LoadFile(std::string_view relativePath) const {
    const std::string path = ResolveToRead(relativePath);
    std::ifstream stream = OpenToRead(path);
    std::string bytes(static_cast<std::size_t>(fs::file_size(path)), '\0');
    stream.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // A file that shrank after its size was taken gives fewer bytes and counts as an error instead
    // of being returned with zeros at its end. An empty file reads 0 of 0 bytes and is fine.
    if (stream.bad() || static_cast<std::size_t>(stream.gcount()) != bytes.size()) FailOnFile(path, "read");
    return bytes;
}

}  // namespace foundation
