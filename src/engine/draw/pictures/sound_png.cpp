#include "engine/draw/pictures/sound_png.h"

#include <numeric>
#include <zlib.h>

namespace engine {

unsigned PngNumberAt(std::string_view bytes, std::size_t place) {
    const std::string_view number = bytes.substr(place, 4);
    return std::accumulate(number.begin(), number.end(), 0u,
                           [](unsigned sum, char byte) { return sum << 8 | static_cast<unsigned char>(byte); });
}

// After the signature come chunks: the length of the data, a name of four letters, the data, and a checksum of name and data.
bool IsSoundPng(std::string_view bytes, int largestSide) {
    const auto size = PngSize(bytes);
    if (!size || std::max(size->x, size->y) > largestSide) return false;
    constexpr std::size_t k_signature = 8, k_frame = 12;
    for (std::size_t place = k_signature; place + k_frame <= bytes.size();) {
        const std::size_t length = PngNumberAt(bytes, place);
        if (length > bytes.size() - place - k_frame) return false;
        const std::string_view checked = bytes.substr(place + 4, length + 4);
        const std::size_t sum = crc32_z(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size());
        if (sum != PngNumberAt(bytes, place + 8 + length)) return false;
        if (checked == "IEND") return true;
        place += length + k_frame;
    }
    return false;
}

}  // namespace engine
