#pragma once

#include "engine/platform/staged_files.h"
#include "kit/foundation/files/file_system.h"

namespace foundation {

// For what is saved in the middle of frames: a file beside its old version, and then put in its place. Neither call waits for the device;
// `engine::StagedFiles` says what holds until it is done. Nor does TryLoadFile: whoever asks for the new version first, and then for the
// old one, has the newest. Every other operation waits, and finds its file in its place.
class StagedFileSystem : public UnencryptedFileSystem {
public:
    using UnencryptedFileSystem::UnencryptedFileSystem;

    void SaveFile(std::string_view relativePath, std::string_view bytes) override;
    void ReplaceFileLater(std::string_view source, std::string_view destination) override;
    // For whoever must be sure that all has reached the device, or touches the folder by other means, as the wipe of the player's data
    // does.
    void WaitForDevice() const override { m_files.WaitForDevice(); }
    // Does the same, and answers whether the device has taken it.
    bool HasReachedDevice() const { return m_files.WaitForDevice(); }

protected:
    std::optional<std::string> LoadIfThere(std::string_view relativePath) const override;
    void WaitForFile(const std::string& path) const override { m_files.WaitForFile(path); }

private:
    engine::StagedFiles m_files;
};

}  // namespace foundation
