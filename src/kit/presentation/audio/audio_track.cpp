#include "kit/presentation/audio/audio_track.h"

#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/presentation/audio/audio_data.h"

namespace presentation {

AudioTrack::AudioTrack(engine::Voice& source) : m_source(source) {}

bool AudioTrack::IsPlaying() const { return m_source && m_source->IsPlaying(); }

void AudioTrack::Play(AudioData& sound, std::shared_ptr<engine::SoundChannel> channel, engine::Random& random, std::int64_t frame) {
    m_audioId = sound.Name();
    m_fadeOutDuration = sound.FadeOutDuration();
    m_playTime = 0;
    m_startFrame = frame;
    m_fadeDuration = 0;
    m_volume = sound.DrawVolume(random);

    m_source->SetClip(sound.NextClip(random));
    m_source->SetPitch(sound.DrawPitch(random));
    m_source->SetLooping(sound.IsLooping());
    m_source->SetChannel(std::move(channel));
    m_source->SetEnabled(true);
    m_source->Play();
    if (sound.FadeInDuration() > 0 && m_source->IsPlaying()) Fade(std::exchange(m_volume, 0.f), sound.FadeInDuration());
}

void AudioTrack::Stop() {
    m_audioId.clear();
    m_fadeDuration = 0;
    if (!m_source) return;
    m_source->Stop();
    m_source->SetClip(nullptr);
    m_source->SetEnabled(false);
}

void AudioTrack::FadeOut(float seconds) {
    if (!IsPlaying()) return;
    if (seconds > 0) {
        Fade(0, seconds);
    } else if (m_source->IsLooping()) {
        m_source->Stop();  // a loop would never end by itself; any other sound may ring out
    }
}

void AudioTrack::Fade(float target, float seconds) {
    if (!m_source->IsLooping()) {
        const float left = m_source->Clip()->Length() - m_source->Time();
        seconds = std::min(seconds, left * foundation::MathExtensions::Reciprocal(m_source->Pitch()));
    }
    m_fadeStart = m_volume;
    m_fadeTarget = target;
    m_fadeTime = 0;
    m_fadeDuration = std::max(seconds, 0.f);
}

void AudioTrack::Update(float seconds, bool isMuted) {
    m_playTime += seconds;
    if (m_fadeDuration > 0) {
        m_fadeTime += seconds;
        const float share = std::min(m_fadeTime / m_fadeDuration, 1.f);
        m_volume = m_fadeStart + share * (m_fadeTarget - m_fadeStart);
        if (share == 1) {
            m_fadeDuration = 0;
            if (m_fadeTarget == 0) m_source->Stop();
        }
    }
    ShowVolume(isMuted);
}

void AudioTrack::ShowVolume(bool isMuted) {
    if (m_source) m_source->SetVolume(isMuted ? 0 : m_volume);
}

}  // namespace presentation
