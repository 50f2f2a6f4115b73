/*
 * Hands saves and replacements to the staged files and reads straight from disk, with each
 * relative path going through CheckedPath first.
 */
#include "kit/foundation/files/staged_file_system.h"

#include <filesystem>

#include "engine/platform/files.h"
#include "engine/platform/new_file.h"

namespace foundation {

void StagedFileSystem::SaveFile(std::string_view relativePath, std::string_view bytes) {
    const std::string path = CheckedPath(relativePath);
    engine::MakeFolderOf(path);
    m_files.Save(path, bytes);
}

std::optional<std::string> StagedFileSystem::LoadIfThere(std::string_view relativePath) const {
    const std::string path = CheckedPath(relativePath);
    auto bytes = engine::ReadFile(path);
    // A missing file is an ordinary none, but one that exists and can't be read must not pass for
    // missing.
    if (!bytes && std::filesystem::exists(path)) engine::FailOnFile(path, "read");
    return bytes;
}

void StagedFileSystem::ReplaceFileLater(std::string_view source, std::string_view destination) {
    m_files.ReplaceLater(CheckedPath(source), CheckedPath(destination));
}

}  // namespace foundation
