#pragma once

#include <functional>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/task.h"

namespace foundation {

// Tells whether the file of that name and path is meant.
using FilterFileNameAndPath = std::function<bool(const std::string& name, const std::string& path)>;
using FilterPath = std::function<bool(const std::string& path)>;
// Awaited between the steps of a long operation, so that it spreads over several frames.
using YieldCall = std::function<engine::Task<>()>;

// Files below one root folder, named by paths relative to it. What goes wrong is thrown, and a relative path that
// leads out of the root goes wrong.
class IFileSystem {
public:
    virtual ~IFileSystem() = default;

    virtual std::string GetPath(std::string_view relativePath) const = 0;
    virtual std::string ConvertToRelativePath(std::string_view absolutePath) const = 0;
    // The files of an absolute folder and of all folders below it, as absolute paths.
    virtual std::vector<std::string> GetAllFilesRecursively(std::string_view absoluteFolder) const = 0;

    virtual bool FileExists(std::string_view relativePath) const = 0;
    // Writes a file; makes missing folders and replaces what is there. The bytes have reached the device when it returns; a write that is
    // cut off leaves a part of them, so what must survive that is saved beside its file and moved over it.
    virtual void SaveFile(std::string_view relativePath, std::string_view bytes) = 0;
    virtual std::string LoadFile(std::string_view relativePath) const = 0;
    // Loads a file if it exists. One that the device can no longer read comes back empty, like a damaged one.
    std::optional<std::string> TryLoadFile(std::string_view relativePath) const;
    // Deletes a file. A missing file is fine, a missing folder on the way is not.
    virtual void DeleteFile(std::string_view relativePath) = 0;
    // Moves a file; never replaces one.
    virtual void MoveFile(std::string_view source, std::string_view destination) = 0;
    // Moves a file over another one. Whenever the program ends, the destination is the old file or the new one.
    virtual void MoveFileAndOverwrite(std::string_view source, std::string_view destination) = 0;
    // Moves a file that has just been saved over another one, as MoveFileAndOverwrite does, but may return before that is done.
    virtual void ReplaceFileLater(std::string_view source, std::string_view destination) { MoveFileAndOverwrite(source, destination); }
    virtual void CopyFileAndOverwrite(std::string_view source, std::string_view destination) = 0;

    virtual void CreateDirectory(std::string_view relativePath) = 0;
    virtual bool DirectoryExists(std::string_view relativePath) const = 0;
    virtual void DeleteDirectory(std::string_view relativePath) = 0;
    // The next two functions look only at what lies directly in the folder. They await the yield call after each entry, deleted or
    // not.
    virtual engine::Task<> DeleteFilteredFilesInDirectory(std::string relativeFolder, FilterFileNameAndPath filter,
                                                          YieldCall yieldCall = {}) = 0;
    virtual engine::Task<> DeleteFilteredDirectoriesInDirectory(std::string relativeFolder, FilterPath filter,
                                                                YieldCall yieldCall = {}) = 0;

    // The MD5 sum of the stored bytes, in lower-case digits.
    virtual std::string CalculateFileChecksum(std::string_view relativePath) const = 0;
    // Writes the rest of the stream to an absolute path whose folder exists.
    virtual void CopyStreamToPath(std::istream& stream, std::string_view absolutePath) = 0;

protected:
    virtual std::optional<std::string> LoadIfThere(std::string_view relativePath) const {
        return FileExists(relativePath) ? std::optional(LoadFile(relativePath)) : std::nullopt;
    }
};

// The file operations on the device's own files, with the bytes as they lie there; only saving and loading are left to derived classes.
class FileSystem : public IFileSystem, public engine::Living {
public:
    // An empty root leaves relative paths to the process's current folder, and lets them lead anywhere.
    explicit FileSystem(std::string persistentDataPath) : m_persistentDataPath(std::move(persistentDataPath)) {}

    std::string GetPath(std::string_view relativePath) const override;
    std::string ConvertToRelativePath(std::string_view absolutePath) const override;
    std::vector<std::string> GetAllFilesRecursively(std::string_view absoluteFolder) const override;
    bool FileExists(std::string_view relativePath) const override;
    void DeleteFile(std::string_view relativePath) override;
    void MoveFile(std::string_view source, std::string_view destination) override;
    void MoveFileAndOverwrite(std::string_view source, std::string_view destination) override;
    void CopyFileAndOverwrite(std::string_view source, std::string_view destination) override;
    void CreateDirectory(std::string_view relativePath) override;
    bool DirectoryExists(std::string_view relativePath) const override;
    void DeleteDirectory(std::string_view relativePath) override;
    engine::Task<> DeleteFilteredFilesInDirectory(std::string relativeFolder, FilterFileNameAndPath filter, YieldCall yieldCall) override;
    engine::Task<> DeleteFilteredDirectoriesInDirectory(std::string relativeFolder, FilterPath filter, YieldCall yieldCall) override;
    std::string CalculateFileChecksum(std::string_view relativePath) const override;
    void CopyStreamToPath(std::istream& stream, std::string_view absolutePath) override;

    // The path with "/" as its only separator.
    static std::string SanitisePath(std::string_view path);
    // Joins two paths. One that is absolute drops the base.
    static std::string CombinePath(std::string_view base, std::string_view path);
    static std::string GetFullPath(std::string_view path);
    static std::string GetFileNameWithoutExtension(std::string_view filePath);
    static std::string GetDirectoryName(std::string_view filePath);
    static std::string GetFileNameFromPath(std::string_view path);
    // The file's extension, with its point.
    static std::string GetFileExtension(std::string_view path);

protected:
    // The path below the root; throws when it leads out.
    std::string CheckedPath(std::string_view relativePath) const;
    // The path below the root, for whoever changes something there: once all earlier operations are done, so that none is overtaken.
    std::string Resolve(std::string_view relativePath) const;
    virtual void WaitForDevice() const {}
    // The path below the root, for whoever reads that file: returns once a pending write to it is done.
    std::string ResolveToRead(std::string_view relativePath) const;
    virtual void WaitForFile(const std::string&) const {}

private:
    const std::string m_persistentDataPath;
};

// Stores contents unchanged.
class UnencryptedFileSystem : public FileSystem {
public:
    using FileSystem::FileSystem;

    void SaveFile(std::string_view relativePath, std::string_view bytes) override;
    std::string LoadFile(std::string_view relativePath) const override;
};

}  // namespace foundation
