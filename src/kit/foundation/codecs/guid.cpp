#include "kit/foundation/codecs/guid.h"

#include "kit/foundation/files/digest.h"

namespace foundation {

std::string NewGuid() {
    std::string bytes = RandomBytes(16);
    bytes[6] = static_cast<char>((bytes[6] & 0x0f) | 0x40);  // this line and the next mark the id as a random one
    bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);
    std::string text = HexText(bytes);
    for (const std::size_t place : {8u, 13u, 18u, 23u}) text.insert(place, 1, '-');
    return text;
}

}  // namespace foundation
