/*
 * Turns colours into hexadecimal text and back, with red in the highest byte and opacity in the
 * lowest.
 */
#include "engine/base/colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace engine {

std::string Colour::ToHex() const {
    // Channels are clamped to 0 to 1, then rounded: 0.5 gives 127.5, hence 128, written as 80.
    const auto digits = [](float channel) { return static_cast<unsigned>(std::lround(std::clamp(channel, 0.f, 1.f) * 255)); };
    char text[9];
    std::snprintf(text, sizeof text, "%02X%02X%02X%02X", digits(r), digits(g), digits(b), digits(a));
    return text;
}

std::optional<Colour> Colour::ParseHex(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) return std::nullopt;
    // Six digits carry no opacity, so full opacity goes below them: FF8000 becomes FF8000FF.
    if (text.size() == 6) bits = bits << 8 | 0xff;
    const auto channel = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    return Colour{channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace engine
