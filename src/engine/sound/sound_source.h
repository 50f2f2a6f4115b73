#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/sound/sound_reader.h"

namespace engine {

// One running sound on the device. It is fed a little in each frame, so that long music costs no more than a click.
class SoundSource {
public:
    // Starts a sound. None, with a log line, when the device plays as many as it can.
    static std::unique_ptr<SoundSource> Start(const std::shared_ptr<SoundClip>& clip, bool isLooping, float volume, float pitch);
    ~SoundSource();

    void Set(float volume, float pitch);
    void SetLooping(bool isLooping) { m_isLooping = isLooping; }

    // Silences the sound at once, but softly: cut off between two samples it would click.
    void Hush() { m_isHushed = true; }
    // Called once a frame. False when nothing more can be heard of the sound.
    bool Feed(float seconds);

private:
    SoundSource(const std::shared_ptr<SoundClip>& clip, unsigned source) : m_reader(clip), m_source(source) {}

    void TakeBackBuffers();
    void Queue();

    static constexpr int k_buffersPerSecond = 4;
    static constexpr int k_buffersPerFrame = 2;
    static constexpr float k_hushSeconds = 0.06f;

    SoundReader m_reader;
    unsigned m_source;
    std::array<unsigned, 8> m_buffers{};
    std::vector<unsigned> m_free;
    bool m_isLooping = false;
    bool m_isAtEnd = false;  // everything has been queued
    bool m_isHushed = false;
    float m_hushedFor = 0;
};

}  // namespace engine
