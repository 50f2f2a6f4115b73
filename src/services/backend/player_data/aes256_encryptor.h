#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace backend {

// AES-256 in CBC mode with PKCS#7 padding, as Base64. Key and IV are texts, cut or filled up with zero bytes to their lengths.
class Aes256Encryptor {
public:
    static std::string Encrypt(std::string_view plainText, std::string_view key, std::string_view iv);
    // Decrypts a text; throws when it wasn't encrypted so.
    static std::string Decrypt(std::string_view encryptedText, std::string_view key, std::string_view iv);
};

// The parameter that tells the backend's pages who is asking.
class Aes256DictionaryEncryptor {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    // Encrypts at least one pair. The backend expects names and values as they are, and an IV of zeros.
    static std::string Encrypt(const Parameters& parameters, std::string_view key);
};

}  // namespace backend
