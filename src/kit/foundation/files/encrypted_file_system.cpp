/*
 * Stores contents as a readable header followed by AES-256-CBC blocks, through a lower file system
 * that does the actual reading and writing. Save sums up the plain bytes, pads them, derives the
 * key from the pass phrase and the header's ticks, and encrypts in place. Decrypt takes version
 * and ticks from the header to derive the same key, then checks padding and sum. Both sides must
 * agree on layout, iterations and padding, or stored files no longer read.
 */
#include "kit/foundation/files/encrypted_file_system.h"

#include <bit>
#include <cstring>
#include <openssl/evp.h>
#include <span>

#include "engine/app/device_clock.h"
#include "kit/foundation/debug.h"

namespace foundation {

namespace {

const auto s_debug = DebugManager::GetDebug<EncryptedFileSystem>();

constexpr std::size_t k_cipherBlockSize = 16;
constexpr std::size_t k_keySize = 32;
constexpr std::size_t k_headerSize = EncryptedFileHeader::HeaderSize;

// The salt is taken from memory as well, so another byte order would also change every key.
static_assert(std::endian::native == std::endian::little, "The header is copied as it lies in memory");

template <class T>
T ReadAt(std::string_view bytes, std::size_t offset) {
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof(T));
    return value;
}

// The count is part of the file format: changing it for a version makes that version's stored
// files unreadable.
int IterationsOf(std::int32_t version) { return version == EncryptedFileSystem::FileFormat1 ? 1000 : 1; }

// The key and, behind it, the initialisation vector.
using Key = std::array<unsigned char, k_keySize + k_cipherBlockSize>;

Key DeriveKey(const std::string& passPhrase, std::int64_t ticks, int iterations) {
    Key key;
    // One run yields all 48 bytes, 32 of key and 16 of initialisation vector. The salt is the
    // eight bytes of the ticks, so files saved at different times get different keys.
    if (PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), reinterpret_cast<const unsigned char*>(&ticks),
                               sizeof ticks, iterations, static_cast<int>(key.size()), key.data()) != 1) {
        throw engine::Error("No key could be derived");
    }
    return key;
}

// Runs whole blocks through AES-256-CBC, in place.
void RunCipher(std::span<char> blocks, const Key& key, bool isEncrypting) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto* bytes = reinterpret_cast<unsigned char*>(blocks.data());
    int size = 0;
    // OpenSSL's own padding is off because PaddingFor has already filled the last block. With
    // whole blocks, the update writes everything and no final call is needed; the size must
    // therefore be a multiple of 16.
    if (EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key.data(), key.data() + k_keySize, isEncrypting) != 1 ||
        EVP_CIPHER_CTX_set_padding(cipher.get(), 0) != 1 ||
        EVP_CipherUpdate(cipher.get(), bytes, &size, bytes, static_cast<int>(blocks.size())) != 1) {
        throw engine::Error("The cipher failed");
    }
}

// Padding as in ISO 10126: random bytes up to the next whole block, at least one, of which the last tells how many they are.
std::string PaddingFor(std::size_t size) {
    // Contents of 20 bytes get 12 more; 32 bytes, already whole blocks, get 16.
    std::string padding = RandomBytes(k_cipherBlockSize - size % k_cipherBlockSize);
    padding.back() = static_cast<char>(padding.size());
    return padding;
}

}  // namespace

std::string EncryptedFileHeader::ToBytes(const EncryptedFileHeader& header) {
    std::string bytes(HeaderSize, '\0');
    // The fields are copied one by one, at offsets 0, 4 and 12, because the struct has another
    // order and may have gaps.
    std::memcpy(bytes.data(), &header.Version, 4);
    std::memcpy(bytes.data() + 4, &header.Modified.ticks, 8);
    std::memcpy(bytes.data() + 12, header.Hash.data(), header.Hash.size());
    return bytes;
}

EncryptedFileHeader EncryptedFileHeader::FromBytes(std::string_view bytes) {
    if (bytes.size() < HeaderSize) throw engine::Error("An encrypted file's header is longer than this");
    EncryptedFileHeader header{ReadAt<std::int32_t>(bytes, 0), ReadAt<Md5Bytes>(bytes, 12), {ReadAt<std::int64_t>(bytes, 4)}};
    // Ticks out of range become the last valid ones instead of an error, and Decrypt then derives
    // its key from the replaced value.
    if (header.Modified.ticks < 0 || header.Modified.ticks > engine::DateTime::k_lastTicks) {
        header.Modified.ticks = engine::DateTime::k_lastTicks;
    }
    return header;
}

EncryptedFileSystem::EncryptedFileSystem(std::string persistentDataPath, std::string passPhrase, const engine::IDeviceClock& clock)
    : FileSystem(persistentDataPath),
      m_ownFileSystem(std::make_unique<UnencryptedFileSystem>(persistentDataPath)),
      m_fileSystem(*m_ownFileSystem),
      m_passPhrase(std::move(passPhrase)),
      m_clock(clock) {}

// The other file system is only borrowed and must outlive this one; m_ownFileSystem stays null.
EncryptedFileSystem::EncryptedFileSystem(IFileSystem& fileSystem, std::string passPhrase, const engine::IDeviceClock& clock)
    : FileSystem(fileSystem.GetPath("")), m_fileSystem(fileSystem), m_passPhrase(std::move(passPhrase)), m_clock(clock) {}

void EncryptedFileSystem::Save(std::string_view relativePath, std::string_view bytes, std::int32_t version) {
    const EncryptedFileHeader header{version, Md5::Of(bytes), m_clock.UtcNow() + m_clock.UtcOffset()};
    std::string file;
    file.reserve(k_headerSize + bytes.size() + k_cipherBlockSize);
    file.append(EncryptedFileHeader::ToBytes(header)).append(bytes).append(PaddingFor(bytes.size()));
    // The header stays readable, since its version and ticks are needed to derive the key again.
    // With 20 bytes of contents, the 32 bytes behind it are encrypted and the file has 60.
    RunCipher(std::span(file).subspan(k_headerSize), DeriveKey(m_passPhrase, header.Modified.ticks, IterationsOf(version)), true);
    m_fileSystem.SaveFile(relativePath, file);
}

std::string EncryptedFileSystem::LoadFile(std::string_view relativePath) const {
    return Decrypt(relativePath, m_fileSystem.LoadFile(relativePath));
}

// Existence is left to the lower file system: a missing file stays nullopt, while one it reports
// as unreadable arrives empty and leaves Decrypt empty.
std::optional<std::string> EncryptedFileSystem::LoadIfThere(std::string_view relativePath) const {
    std::optional<std::string> file = m_fileSystem.TryLoadFile(relativePath);
    if (file) file = Decrypt(relativePath, std::move(*file));
    return file;
}

std::string EncryptedFileSystem::Decrypt(std::string_view relativePath, std::string file) const {
    if (file.size() < k_headerSize) return {};
    const EncryptedFileHeader header = EncryptedFileHeader::FromBytes(file);
    if (header.Version != FileFormat1 && header.Version != FileFormat2) return {};

    file.erase(0, k_headerSize);
    // Even empty contents are stored with a block of padding, so a file without whole blocks is
    // damaged. It skips the cipher and ends in the error branch below with a padding of 0.
    const bool hasBlocks = !file.empty() && file.size() % k_cipherBlockSize == 0;
    if (hasBlocks) RunCipher(file, DeriveKey(m_passPhrase, header.Modified.ticks, IterationsOf(header.Version)), false);
    const std::size_t padding = hasBlocks ? static_cast<unsigned char>(file.back()) : 0;
    if (padding == 0 || padding > k_cipherBlockSize) {
        s_debug.ErrorFormat("Exception decrypting file - {}, this may be the result of tampering.", relativePath);
        return {};
    }
    file.resize(file.size() - padding);
    // A wrong key can still leave a last byte between 1 and 16 by chance, so the sum has the final
    // say.
    return Md5::Of(file) == header.Hash ? file : std::string();
}

}  // namespace foundation
