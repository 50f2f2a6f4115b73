#include "services/backend/player_data/aes256_encryptor.h"

#include <array>
#include <memory>
#include <openssl/evp.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/foundation/codecs/base64.h"

namespace backend {

namespace {

enum class EncryptMode { Encrypt, Decrypt };

template <std::size_t Size>
std::array<unsigned char, Size> Fitted(std::string_view text) {
    std::array<unsigned char, Size> bytes{};
    text.copy(reinterpret_cast<char*>(bytes.data()), Size);
    return bytes;
}

std::string RunCipher(EncryptMode mode, std::string_view input, std::string_view key, std::string_view iv) {
    constexpr std::size_t k_blockSize = 16;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string output(input.size() + k_blockSize, '\0');
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    const auto* in = reinterpret_cast<const unsigned char*>(input.data());
    int size = 0, rest = 0;
    if (EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Fitted<32>(key).data(), Fitted<k_blockSize>(iv).data(),
                          mode == EncryptMode::Encrypt) != 1 ||
        EVP_CipherUpdate(cipher.get(), out, &size, in, static_cast<int>(input.size())) != 1 ||
        EVP_CipherFinal_ex(cipher.get(), out + size, &rest) != 1) {
        throw engine::Error("The text doesn't fit the cipher");
    }
    output.resize(static_cast<std::size_t>(size + rest));
    return output;
}

}  // namespace

std::string Aes256Encryptor::Encrypt(std::string_view plainText, std::string_view key, std::string_view iv) {
    return foundation::ToBase64(RunCipher(EncryptMode::Encrypt, plainText, key, iv));
}

std::string Aes256Encryptor::Decrypt(std::string_view encryptedText, std::string_view key, std::string_view iv) {
    const auto bytes = foundation::FromBase64(encryptedText);
    if (!bytes) throw engine::Error("The encrypted text is no Base64");
    return RunCipher(EncryptMode::Decrypt, *bytes, key, iv);
}

std::string Aes256DictionaryEncryptor::Encrypt(const Parameters& parameters, std::string_view key) {
    if (parameters.empty()) throw engine::Error("There are no parameters to encrypt");
    std::vector<std::string> members;
    for (const auto& [name, value] : parameters) members.push_back('"' + name + "\":\"" + value + '"');
    return Aes256Encryptor::Encrypt("{" + engine::Join(members, ",") + "}\n", key, "");
}

}  // namespace backend
