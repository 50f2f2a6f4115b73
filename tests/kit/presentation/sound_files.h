/*
 * Builds 16-bit mono sound in memory, with header and samples in one string.
 */
#pragma once

#include <string>

// A silent WAV file of that length.
inline std::string SilentSound(float seconds) {
    constexpr int k_rate = 1000;
    // Puts the lowest byte first, as RIFF requires: 1000 in two bytes is E8 03.
    const auto number = [](unsigned value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
        return text;
    };
    // Two bytes a sample: half a second is 500 samples, or 1000 bytes.
    const auto size = static_cast<unsigned>(seconds * k_rate) * 2;
    return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) + number(k_rate, 4) +
           number(k_rate * 2, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4) + std::string(size, '\0');
}
