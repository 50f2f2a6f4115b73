#pragma once

#include <memory>

#include "kit/foundation/files/file_system.h"

namespace foundation {

// For the one file that is saved in the middle of frames: beside its old version, and then put in its place. Both calls return
// before the bytes have reached the device, which may take longer than a frame; every other operation finds them done. When
// the program ends in between, the new file is there, if still beside the old one; when the device fails, at least the old one is.
class StagedFileSystem : public UnencryptedFileSystem {
public:
    explicit StagedFileSystem(std::string persistentDataPath);
    ~StagedFileSystem() override;

    void SaveFile(std::string_view relativePath, std::string_view bytes) override;
    void ReplaceFileLater(std::string_view source, std::string_view destination) override;
    // Waits until all bytes have reached the device, for whoever touches the folder by other means, as the wipe of the player's data does.
    void WaitForDevice() const override;

private:
    struct Worker;
    const std::unique_ptr<Worker> m_worker;
};

}  // namespace foundation
