#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

class JobThread;

// A recorded sound from a WAV or OGG file. A short one is decoded as a whole, on another thread while the game loads; a long one,
// music mostly, is decoded as it plays. Without a decoder thread, as in a silent game, every clip is decoded as it plays.
class SoundClip : public Asset {
public:
    // Throws when the bytes are no sound. One that turns out to be broken further on is reported and silent.
    explicit SoundClip(std::string bytes, JobThread* decoder = nullptr);

    // The length in seconds, known from the start.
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

    static Recording Decode(std::string bytes, int longestDecodedSeconds);
    // The recording; waits for the other thread if need be.
    const Recording& Data() const;

    mutable std::shared_future<Recording> m_decoding;
    mutable const Recording* m_data = nullptr;
};

}  // namespace engine
