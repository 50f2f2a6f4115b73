#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// A recorded sound from a WAV or OGG file. Short ones are kept decoded; long ones, music mostly, are decoded as they play.
class SoundClip : public Asset {
public:
    // Throws when the bytes are no sound.
    explicit SoundClip(std::string bytes);

    // In seconds, known from the start.
    float Length() const { return static_cast<float>(m_frameCount) / static_cast<float>(m_rate); }
    int Rate() const { return m_rate; }
    int ChannelCount() const { return m_channelCount; }

private:
    friend class SoundReader;

    static constexpr std::int64_t k_longestDecodedSeconds = 5;
    static constexpr std::int64_t k_longestSeconds = 24 * 3600;

    int m_rate = 1;
    int m_channelCount = 1;
    std::int64_t m_frameCount = 0;
    std::string m_bytes;                  // the file; empty once decoded
    std::vector<std::int16_t> m_samples;  // decoded; empty when the file is
};

}  // namespace engine
