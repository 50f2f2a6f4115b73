#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/date_time.h"
#include "kit/foundation/files/digest.h"
#include "kit/foundation/files/file_system.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {

// What stands in front of an encrypted file's contents: 28 bytes, little-endian.
struct EncryptedFileHeader {
    static constexpr std::size_t HeaderSize = 28;

    std::int32_t Version = 0;
    Md5Bytes Hash{};            // the MD5 sum of the plain contents
    engine::DateTime Modified;  // in the device's local time; its ticks salt the key

    static std::string ToBytes(const EncryptedFileHeader& header);
    static EncryptedFileHeader FromBytes(std::string_view bytes);
};

// Stores contents encrypted, so that the player's data can't be read or edited by hand. A file that was changed,
// damaged or written with another pass phrase reads as empty. All operations but saving and loading see the stored bytes.
class EncryptedFileSystem : public FileSystem {
public:
    static constexpr std::int32_t FileFormat1 = 1;
    static constexpr std::int32_t FileFormat2 = 2;

    // The pass phrase is a setting of the build; another one reads none of the files stored so far.
    EncryptedFileSystem(std::string persistentDataPath, std::string passPhrase, const engine::IDeviceClock& clock);
    // Reads and writes through another file system, below the same root.
    EncryptedFileSystem(IFileSystem& fileSystem, std::string passPhrase, const engine::IDeviceClock& clock);

    void SaveFile(std::string_view relativePath, std::string_view bytes) override { SaveFileV2(relativePath, bytes); }
    std::string LoadFile(std::string_view relativePath) const override;

    void SaveFileV1(std::string_view relativePath, std::string_view bytes) { Save(relativePath, bytes, FileFormat1); }
    void SaveFileV2(std::string_view relativePath, std::string_view bytes) { Save(relativePath, bytes, FileFormat2); }

protected:
    std::optional<std::string> LoadIfThere(std::string_view relativePath) const override;

private:
    void Save(std::string_view relativePath, std::string_view bytes, std::int32_t version);
    std::string Decrypt(std::string_view relativePath, std::string file) const;

    const std::unique_ptr<IFileSystem> m_ownFileSystem;
    IFileSystem& m_fileSystem;
    const std::string m_passPhrase;
    const engine::IDeviceClock& m_clock;
};

}  // namespace foundation
