#pragma once

#include "kit/foundation/files/encrypted_file_system.h"

namespace engine {
class Folders;
}

namespace foundation {

// The two file systems over one folder that services are handed together.
class IBrisaFileSystems {
public:
    virtual ~IBrisaFileSystems() = default;
    virtual IFileSystem& Unencrypted() = 0;
    virtual IFileSystem& Encrypted() = 0;
};

class BrisaFileSystemsBase : public IBrisaFileSystems {
public:
    IFileSystem& Unencrypted() override { return m_unencrypted; }
    IFileSystem& Encrypted() override { return m_encrypted; }

protected:
    BrisaFileSystemsBase(const std::string& folder, std::string passPhrase, const engine::IDeviceClock& clock)
        : m_unencrypted(folder), m_encrypted(folder, std::move(passPhrase), clock) {}

private:
    UnencryptedFileSystem m_unencrypted;
    EncryptedFileSystem m_encrypted;
};

// The files with the player's progress and settings.
class BrisaFSPersistentData : public BrisaFileSystemsBase {
public:
    BrisaFSPersistentData(const engine::Folders& folders, std::string passPhrase, const engine::IDeviceClock& clock);
};

// Files that can be made or fetched again.
class BrisaFSCache : public BrisaFileSystemsBase {
public:
    BrisaFSCache(const engine::Folders& folders, std::string passPhrase, const engine::IDeviceClock& clock);
};

}  // namespace foundation
