#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A colour: red, green, blue and opacity, each 0 to 1.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Colour&, const Colour&) = default;

    Colour operator*(const Colour& other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    static Colour Mix(const Colour& from, const Colour& to, float share) {
        const auto mix = [share](float x, float y) { return x + (y - x) * share; };
        return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
    }

    // The colour as "RRGGBBAA" in upper-case hexadecimal digits.
    std::string ToHex() const;
    // Reads hexadecimal digits, with or without "#" and opacity.
    static std::optional<Colour> ParseHex(std::string_view text);
};

}  // namespace engine
