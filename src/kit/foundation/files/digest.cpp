/*
 * Wraps OpenSSL's digests and random source in plain C++ types. Md5 gathers a sum over several Add
 * calls and ends it with Finish, while Of and Sha256 take all bytes at once. HexText makes raw
 * sums readable.
 */
#include "kit/foundation/files/digest.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/base/log.h"

namespace foundation {

struct Md5::Context {
    EVP_MD_CTX* digest = EVP_MD_CTX_new();
    ~Context() { EVP_MD_CTX_free(digest); }
};

Md5::Md5() : m_context(std::make_unique<Context>()) {
    if (EVP_DigestInit_ex(m_context->digest, EVP_md5(), nullptr) != 1) throw engine::Error("There is no MD5 on this device");
}

// Stands here because unique_ptr can delete a Context only where that type is complete.
Md5::~Md5() = default;

void Md5::Add(std::string_view bytes) { EVP_DigestUpdate(m_context->digest, bytes.data(), bytes.size()); }

// Ends the sum: once finalised, the context takes no more bytes, so an Md5 object serves for one
// sum.
Md5Bytes Md5::Finish() {
    Md5Bytes sum;
    EVP_DigestFinal_ex(m_context->digest, sum.data(), nullptr);
    return sum;
}

Md5Bytes Md5::Of(std::string_view bytes) {
    Md5 md5;
    md5.Add(bytes);
    return md5.Finish();
}

std::string Sha256(std::string_view bytes) {
    std::string sum(32, '\0');
    if (EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(sum.data()), nullptr, EVP_sha256(), nullptr) != 1) {
        throw engine::Error("There is no SHA-256 on this device");
    }
    return sum;
}

std::string HexText(std::string_view bytes) {
    constexpr char k_digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(2 * bytes.size());
    for (const char byte : bytes) {
        // Without the cast, a byte from 0x80 up could be negative and index outside the digits.
        // 0xE9 gives "e9".
        const auto value = static_cast<unsigned char>(byte);
        text += k_digits[value >> 4];
        text += k_digits[value & 15];
    }
    return text;
}

std::string HexText(const Md5Bytes& bytes) { return HexText({reinterpret_cast<const char*>(bytes.data()), bytes.size()}); }

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    // RAND_bytes takes an int, so the count must fit one.
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1) {
        throw engine::Error("There are no random bytes");
    }
    return bytes;
}

}  // namespace foundation
