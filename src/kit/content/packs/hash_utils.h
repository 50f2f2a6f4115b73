#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "kit/foundation/files/digest.h"

namespace content {

// Digests as the content system writes them: in upper-case digits. A file that is missing has none, and the empty text.
struct HashUtils {
    static foundation::Md5Bytes GetMD5HashBytesForBytes(std::string_view bytes) { return foundation::Md5::Of(bytes); }
    static std::optional<foundation::Md5Bytes> GetMD5HashBytesForFileAtPath(const std::string& path);
    static foundation::Md5Bytes GetMD5HashBytesForString(std::string_view text) {
        return GetMD5HashBytesForBytes(ConvertStringToBytes(text));
    }

    // The text's bytes in ASCII; any other letter becomes "?".
    static std::string ConvertStringToBytes(std::string_view text);
    static std::string ConvertMD5HashBytesToString(const foundation::Md5Bytes& bytes);

    static std::string GetMD5HashStringForBytes(std::string_view bytes) {
        return ConvertMD5HashBytesToString(GetMD5HashBytesForBytes(bytes));
    }
    static std::string GetMD5HashStringForString(std::string_view text) {
        return ConvertMD5HashBytesToString(GetMD5HashBytesForString(text));
    }
    static std::string GetMD5HashStringForFileAtPath(const std::string& path);

    // A seed made of an id: the same number on every device.
    static std::int32_t CreateIntSeedFromString(std::string_view id);
};

}  // namespace content
