#pragma once

#include <array>
#include <cstdint>
#include <future>
#include <memory>
#include <vector>

#include "engine/sound/sound_reader.h"

namespace engine {

// One running sound on the device. It is fed a little in each frame, so that long music costs no more than a click.
class SoundSource {
public:
    // Starts a sound. None, with a log line, when the device plays as many as it can. With a decoder, music is decoded there, and begins
    // a moment later.
    static std::unique_ptr<SoundSource> Start(const std::shared_ptr<SoundClip>& clip, bool isLooping, float volume, float pitch,
                                              JobThread* decoder);
    ~SoundSource();

    void Set(float volume, float pitch);
    void SetLooping(bool isLooping) { m_isLooping = isLooping; }

    // Silences the sound at once, but softly: cut off between two samples it would click.
    void Hush() { m_isHushed = true; }
    // Called once a frame. False when nothing more can be heard of the sound.
    bool Feed(float seconds);

private:
    SoundSource(const std::shared_ptr<SoundClip>& clip, unsigned source, JobThread* decoder)
        : m_reader(clip), m_source(source), m_decoder(m_reader.IsStream() ? decoder : nullptr) {}

    void TakeBackBuffers();
    // Queues the sound's next part. Returns false while none is ready yet.
    bool Queue();

    static constexpr int k_buffersPerSecond = 4;
    static constexpr int k_buffersPerFrame = 2;
    static constexpr float k_hushSeconds = 0.06f;

    SoundReader m_reader;  // while the decoder's thread works on the next samples, only it may touch this
    unsigned m_source;
    JobThread* m_decoder;
    std::shared_future<std::vector<std::int16_t>> m_next;
    std::array<unsigned, 8> m_buffers{};
    std::vector<unsigned> m_free;
    bool m_isLooping = false;
    bool m_isAtEnd = false;  // all of the sound's samples have been queued
    bool m_isHushed = false;
    float m_hushedFor = 0;
};

}  // namespace engine
