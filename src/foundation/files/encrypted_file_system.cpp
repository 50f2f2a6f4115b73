#include "foundation/files/encrypted_file_system.h"

#include <bit>
#include <cstring>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/app/device_clock.h"
#include "foundation/debug.h"

namespace foundation {

namespace {

const auto s_debug = DebugManager::GetDebug<EncryptedFileSystem>();

constexpr std::size_t k_blockSize = 16;
constexpr std::size_t k_keySize = 32;

static_assert(std::endian::native == std::endian::little, "The header is copied as it lies in memory");

template <class T>
T ReadAt(std::string_view bytes, std::size_t offset) {
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof(T));
    return value;
}

int IterationsOf(std::int32_t version) { return version == EncryptedFileSystem::FileFormat1 ? 1000 : 1; }

// The key and, behind it, the initialisation vector.
using Key = std::array<unsigned char, k_keySize + k_blockSize>;

Key DeriveKey(const std::string& passPhrase, std::int64_t ticks, int iterations) {
    Key key;
    if (PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), reinterpret_cast<const unsigned char*>(&ticks),
                               sizeof ticks, iterations, static_cast<int>(key.size()), key.data()) != 1) {
        throw engine::Error("No key could be derived");
    }
    return key;
}

// Runs whole blocks through AES-256-CBC.
std::string RunCipher(std::string_view blocks, const Key& key, bool isEncrypting) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string result(blocks.size() + k_blockSize, '\0');
    int size = 0;
    if (EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key.data(), key.data() + k_keySize, isEncrypting) != 1 ||
        EVP_CIPHER_CTX_set_padding(cipher.get(), 0) != 1 ||
        EVP_CipherUpdate(cipher.get(), reinterpret_cast<unsigned char*>(result.data()), &size,
                         reinterpret_cast<const unsigned char*>(blocks.data()), static_cast<int>(blocks.size())) != 1) {
        throw engine::Error("The cipher failed");
    }
    result.resize(static_cast<std::size_t>(size));
    return result;
}

// Random bytes up to the next whole block, the last one telling how many: at least one.
std::string Pad(std::string_view bytes) {
    const std::size_t fill = k_blockSize - bytes.size() % k_blockSize;
    std::string padded(bytes);
    padded.resize(bytes.size() + fill);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(padded.data() + bytes.size()), static_cast<int>(fill)) != 1) {
        throw engine::Error("There are no random bytes");
    }
    padded.back() = static_cast<char>(fill);
    return padded;
}

// None when these are no encrypted blocks, or were encrypted with another key.
std::optional<std::string> Decrypt(std::string_view blocks, const Key& key) {
    if (blocks.empty() || blocks.size() % k_blockSize != 0) return std::nullopt;
    std::string bytes = RunCipher(blocks, key, false);
    const auto fill = static_cast<unsigned char>(bytes.back());
    if (fill == 0 || fill > k_blockSize) return std::nullopt;
    bytes.resize(bytes.size() - fill);
    return bytes;
}

}  // namespace

std::string EncryptedFileHeader::ToBytes(const EncryptedFileHeader& header) {
    std::string bytes(HeaderSize, '\0');
    std::memcpy(bytes.data(), &header.Version, 4);
    std::memcpy(bytes.data() + 4, &header.Modified.ticks, 8);
    std::memcpy(bytes.data() + 12, header.Hash.data(), header.Hash.size());
    return bytes;
}

EncryptedFileHeader EncryptedFileHeader::FromBytes(std::string_view bytes) {
    if (bytes.size() < HeaderSize) throw engine::Error("An encrypted file's header is longer than this");
    EncryptedFileHeader header{ReadAt<std::int32_t>(bytes, 0), ReadAt<Md5Bytes>(bytes, 12), {ReadAt<std::int64_t>(bytes, 4)}};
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

EncryptedFileSystem::EncryptedFileSystem(IFileSystem& fileSystem, std::string passPhrase, const engine::IDeviceClock& clock)
    : FileSystem(fileSystem.GetPath("")), m_fileSystem(fileSystem), m_passPhrase(std::move(passPhrase)), m_clock(clock) {}

void EncryptedFileSystem::Save(std::string_view relativePath, std::string_view bytes, std::int32_t version) {
    const EncryptedFileHeader header{version, Md5::Of(bytes), m_clock.UtcNow() + m_clock.UtcOffset()};
    const Key key = DeriveKey(m_passPhrase, header.Modified.ticks, IterationsOf(version));
    m_fileSystem.SaveFile(relativePath, EncryptedFileHeader::ToBytes(header) + RunCipher(Pad(bytes), key, true));
}

std::string EncryptedFileSystem::LoadFile(std::string_view relativePath) const {
    const std::string stored = m_fileSystem.LoadFile(relativePath);
    if (stored.size() < EncryptedFileHeader::HeaderSize) return {};
    const EncryptedFileHeader header = EncryptedFileHeader::FromBytes(stored);
    if (header.Version != FileFormat1 && header.Version != FileFormat2) return {};

    const Key key = DeriveKey(m_passPhrase, header.Modified.ticks, IterationsOf(header.Version));
    std::optional<std::string> bytes = Decrypt(std::string_view(stored).substr(EncryptedFileHeader::HeaderSize), key);
    if (!bytes) {
        s_debug.ErrorFormat("Exception decrypting file - {}, this may be the result of tampering.", relativePath);
        return {};
    }
    return Md5::Of(*bytes) == header.Hash ? *std::move(bytes) : std::string();
}

}  // namespace foundation
