#pragma once

#include "engine/platform/staged_files.h"
#include "kit/foundation/files/file_system.h"

namespace foundation {

// Saves files without waiting for the device, for what is saved in the middle of frames: SaveFile writes the new version beside the
// old one, and ReplaceFileLater then puts it in its place. `engine::StagedFiles` says what holds until that is done. TryLoadFile
// doesn't wait either: ask for the new version first and then for the old one, and you have the newest. Every other operation waits
// for pending writes to its file.
class StagedFileSystem : public UnencryptedFileSystem {
public:
    using UnencryptedFileSystem::UnencryptedFileSystem;

    void SaveFile(std::string_view relativePath, std::string_view bytes) override;
    void ReplaceFileLater(std::string_view source, std::string_view destination) override;
    // Blocks until all writes have reached the device. Needed by whoever touches the folder by other means, as the wipe of the
    // player's data does.
    void WaitForDevice() const override { m_files.WaitForDevice(); }
    // Blocks until all writes are done, and answers whether the device has taken them.
    bool HasReachedDevice() const { return m_files.WaitForDevice(); }

protected:
    std::optional<std::string> LoadIfThere(std::string_view relativePath) const override;
    void WaitForFile(const std::string& path) const override { m_files.WaitForFile(path); }

private:
    engine::StagedFiles m_files;
};

}  // namespace foundation
