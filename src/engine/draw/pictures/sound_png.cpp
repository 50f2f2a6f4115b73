#include "engine/draw/pictures/sound_png.h"

#include <zlib.h>

namespace engine {

// After the signature come chunks: the length of the data, a name of four letters, the data, and a checksum of name and data.
bool IsSoundPng(std::string_view bytes, int largestSide) {
    const auto size = PngSize(bytes);
    if (!size || std::max(size->x, size->y) > largestSide) return false;
    const auto numberAt = [&](std::size_t place) {
        std::size_t number = 0;
        for (const char byte : bytes.substr(place, 4)) number = number << 8 | static_cast<unsigned char>(byte);
        return number;
    };
    constexpr std::size_t k_signature = 8, k_frame = 12;
    for (std::size_t place = k_signature; place + k_frame <= bytes.size();) {
        const std::size_t length = numberAt(place);
        if (length > bytes.size() - place - k_frame) return false;
        const std::string_view checked = bytes.substr(place + 4, length + 4);
        const std::size_t sum = crc32_z(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size());
        if (sum != numberAt(place + 8 + length)) return false;
        if (checked == "IEND") return true;
        place += length + k_frame;
    }
    return false;
}

}  // namespace engine
