#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

class JobThread;

// A recorded sound from a WAV or OGG file. Short ones are kept decoded, which another thread sees to while the game loads;
// long ones, music mostly, are decoded as they play.
class SoundClip : public Asset {
public:
    // Throws when the bytes are no sound. One that turns out to be broken further on is reported and silent. Without a decoder
    // it is decoded when somebody asks.
    explicit SoundClip(std::string bytes, JobThread* decoder = nullptr);

    // In seconds, known from the start.
    float Length() const { return static_cast<float>(Data().frameCount) / static_cast<float>(Data().rate); }
    int Rate() const { return Data().rate; }
    int ChannelCount() const { return Data().channelCount; }

private:
    friend class SoundReader;

    struct Recording {
        int rate = 48000;
        int channelCount = 1;
        std::int64_t frameCount = 1;
        std::string bytes;                     // the file; empty once decoded
        std::vector<std::int16_t> samples{0};  // decoded; empty when the file is kept
    };

    static Recording Decode(std::string bytes);
    // Waits for the other thread if need be.
    const Recording& Data() const;

    mutable std::future<Recording> m_decoding;
    mutable Recording m_data;
};

}  // namespace engine
