#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/ref.h"

namespace engine {
class Random;
class SoundChannel;
class Voice;
}  // namespace engine

namespace presentation {

class AudioData;

// One voice of a group, and the sound that it plays.
class AudioTrack {
public:
    explicit AudioTrack(engine::Voice& source);

    engine::Voice& Source() const { return *m_source; }
    // The name of its sound.
    const std::string& AudioId() const { return m_audioId; }
    // How many seconds ago the sound began, and in which frame.
    float PlayTime() const { return m_playTime; }
    std::int64_t StartFrame() const { return m_startFrame; }
    // Whether the sound plays; false also when the recording has ended by itself.
    bool IsPlaying() const;

    void Play(AudioData& sound, std::shared_ptr<engine::SoundChannel> channel, engine::Random& random, std::int64_t frame);
    void Stop();

    // Fades the sound evenly, for no longer than it goes on, and stops it when it has become silent.
    void FadeOut(float seconds);
    // Fades the sound in the time that its own settings give.
    void FadeOut() { FadeOut(m_fadeOutDuration); }

    void Update(float seconds, bool isMuted);
    // Sets the voice's volume. A muted track goes on unheard.
    void ShowVolume(bool isMuted);

private:
    void Fade(float target, float seconds);

    engine::Ref<engine::Voice> m_source;
    std::string m_audioId;
    float m_fadeOutDuration = 0;
    float m_playTime = 0;
    std::int64_t m_startFrame = 0;

    float m_volume = 0;  // the volume at present, unless the track is muted
    float m_fadeStart = 0;
    float m_fadeTarget = 0;
    float m_fadeTime = 0;
    float m_fadeDuration = 0;  // 0 while nothing fades
};

}  // namespace presentation
