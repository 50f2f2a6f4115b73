/*
 * Computes MD5 digests of files and text, and number seeds from SHA-1. A file that can't be read
 * gives nullopt, which the string form turns into empty text.
 */
#include "kit/content/packs/hash_utils.h"

#include <openssl/sha.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"

namespace content {

std::optional<foundation::Md5Bytes> HashUtils::GetMD5HashBytesForFileAtPath(const std::string& path) {
    const std::optional<std::string> bytes = engine::ReadFile(path);
    return bytes ? std::optional(GetMD5HashBytesForBytes(*bytes)) : std::nullopt;
}

std::string HashUtils::ConvertStringToBytes(std::string_view text) {
    std::string bytes;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte < 0x80) {
            bytes += c;
        } else if (byte >= 0xC0) {  // the first byte of a longer UTF-8 sequence
            // A four-byte sequence gives two marks, as it takes two units in UTF-16; shorter ones
            // give one. Continuation bytes add nothing, so "é" (C3 A9) becomes "?".
            bytes += byte >= 0xF0 ? "??" : "?";
        }
    }
    return bytes;
}

std::string HashUtils::ConvertMD5HashBytesToString(const foundation::Md5Bytes& bytes) {
    return engine::ToUpper(foundation::HexText(bytes));
}

std::string HashUtils::GetMD5HashStringForFileAtPath(const std::string& path) {
    const auto hash = GetMD5HashBytesForFileAtPath(path);
    return hash ? ConvertMD5HashBytesToString(*hash) : std::string();
}

std::int32_t HashUtils::CreateIntSeedFromString(std::string_view id) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(id.data()), id.size(), digest);
    std::uint32_t seed = 0;
    // Reads the first four bytes with the lowest first, whatever the machine's byte order: 01 02
    // 03 04 gives 0x04030201.
    for (int i = 3; i >= 0; --i) seed = seed << 8 | digest[i];
    return static_cast<std::int32_t>(seed);
}

}  // namespace content
