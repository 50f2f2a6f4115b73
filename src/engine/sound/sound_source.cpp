#include "engine/sound/sound_source.h"

#include <AL/al.h>

#include "engine/base/job_thread.h"
#include "engine/base/log.h"

namespace engine {

std::unique_ptr<SoundSource> SoundSource::Start(const std::shared_ptr<SoundClip>& clip, bool isLooping, float volume, float pitch,
                                                JobThread* decoder) {
    alGetError();
    ALuint handle = 0;
    alGenSources(1, &handle);
    if (alGetError() != AL_NO_ERROR) {
        WriteLog(LogLevel::Warning, "Too many sounds at once: " + clip->Name() + " is not heard");
        return nullptr;
    }
    std::unique_ptr<SoundSource> source(new SoundSource(clip, handle, decoder));
    alGenBuffers(static_cast<ALsizei>(source->m_buffers.size()), source->m_buffers.data());
    source->m_free.assign(source->m_buffers.begin(), source->m_buffers.end());
    source->m_isLooping = isLooping;
    // The sound's place is relative to the listener, so it is equally loud wherever the listener is.
    alSourcei(handle, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(handle, AL_ROLLOFF_FACTOR, 0);
    source->Set(volume, pitch);
    source->Feed(0);
    return source;
}

SoundSource::~SoundSource() {
    if (m_next.valid()) m_next.wait();
    alSourceStop(m_source);
    alDeleteSources(1, &m_source);
    alDeleteBuffers(static_cast<ALsizei>(m_buffers.size()), m_buffers.data());
}

void SoundSource::Set(float volume, float pitch) {
    alSourcef(m_source, AL_GAIN, m_isHushed ? 0 : std::clamp(volume, 0.f, 1.f));
    alSourcef(m_source, AL_PITCH, pitch);
}

bool SoundSource::Feed(float seconds) {
    if (m_isHushed) {
        alSourcef(m_source, AL_GAIN, 0);
        m_hushedFor += seconds;
        if (m_hushedFor > k_hushSeconds) return false;
    }
    TakeBackBuffers();
    for (int i = 0; i < k_buffersPerFrame && !m_isAtEnd && !m_free.empty() && Queue(); ++i) {
    }

    ALint state = 0;
    alGetSourcei(m_source, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING) return true;
    if (m_free.size() == m_buffers.size()) return m_next.valid();
    // The source has samples but doesn't play: it has just begun, or ran dry during a long frame.
    alSourcePlay(m_source);
    return true;
}

void SoundSource::TakeBackBuffers() {
    ALint done = 0;
    alGetSourcei(m_source, AL_BUFFERS_PROCESSED, &done);
    for (; done > 0; --done) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(m_source, 1, &buffer);
        m_free.push_back(buffer);
    }
}

bool SoundSource::Queue() {
    constexpr int k_urgent = 1;  // the job's priority: above that of sounds that are being loaded
    const SoundClip& clip = m_reader.Clip();
    const auto read = [this, frames = std::max(1, clip.Rate() / k_buffersPerSecond), isLooping = m_isLooping] {
        return m_reader.Read(frames, isLooping);
    };
    std::vector<std::int16_t> samples;
    if (m_decoder) {
        if (!m_next.valid()) m_next = m_decoder->Start(read, k_urgent);
        if (!IsReady(m_next)) return false;
        samples = std::exchange(m_next, {}).get();
    } else {
        samples = read();
    }
    if (samples.empty()) {
        m_isAtEnd = true;
        return false;
    }
    const ALuint buffer = m_free.back();
    m_free.pop_back();
    alBufferData(buffer, clip.ChannelCount() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), clip.Rate());
    alSourceQueueBuffers(m_source, 1, &buffer);
    return true;
}

}  // namespace engine
