/*
 * Converts bytes to and from Base64 text with OpenSSL, in the usual alphabet and in the one for
 * addresses. The address forms only swap characters and adjust the padding around the usual ones,
 * so the checks in FromBase64 serve both.
 */
#include "kit/foundation/codecs/base64.h"

#include <algorithm>
#include <openssl/evp.h>

namespace foundation {

std::string ToBase64(std::string_view bytes) {
    // Each started group of three bytes takes four characters: 4 bytes give (4 + 2) / 3 * 4 = 8.
    // The library also writes a closing zero, which falls on the string's own terminator.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    // The library takes padding for zeros, wherever it stands, and passes over a hyphen at the end.
    const std::size_t end = std::min(digits.find('='), digits.size());
    const std::size_t padding = digits.size() - end;
    if (digits.size() % 4 != 0 || padding > 2 || digits.find_first_not_of('=', end) != digits.npos) return std::nullopt;

    std::string bytes(digits.size() / 4 * 3, '\0');
    const int count = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(digits.data()),
                                      static_cast<int>(digits.size()));
    // The library counts padding as decoded bytes: "TWE=" gives 3, and the resize below cuts that
    // to the 2 real ones.
    if (count != static_cast<int>(bytes.size())) return std::nullopt;
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string ToBase64Url(std::string_view bytes) {
    std::string text = ToBase64(bytes);
    std::replace(text.begin(), text.end(), '+', '-');
    std::replace(text.begin(), text.end(), '/', '_');
    std::erase(text, '=');
    return text;
}

std::optional<std::string> FromBase64Url(std::string_view text) {
    std::string usual(text);
    std::replace(usual.begin(), usual.end(), '-', '+');
    std::replace(usual.begin(), usual.end(), '_', '/');
    // Restores the padding: 6 characters grow to 8 with two "=". A length of 5 would get three,
    // which FromBase64 refuses.
    usual.resize((usual.size() + 3) / 4 * 4, '=');
    return FromBase64(usual);
}

}  // namespace foundation
