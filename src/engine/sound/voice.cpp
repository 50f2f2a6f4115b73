#include "engine/sound/voice.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_source.h"

namespace engine {

static const Registered<SoundChannel> s_channel;
static const Registered<Voice> s_voice;

void SoundChannel::Describe(Fields& f) { f("Volume", m_volume)("MakesRoomFor", m_makesRoomFor); }

void SoundChannel::MakeRoom(const std::set<const SoundChannel*>& heard, float seconds) {
    const bool sinks = std::ranges::any_of(m_makesRoomFor, [&](const auto& other) { return heard.contains(other.get()); });
    const float change = sinks ? -seconds / k_sinkingSeconds : seconds / k_risingSeconds;
    m_share = std::clamp(m_share + change * (1 - k_sunkenShare), k_sunkenShare, 1.f);
}

Voice::Voice() = default;
Voice::~Voice() = default;

void Voice::Describe(Fields& f) {
    f("Clip", m_clip)("Volume", m_volume)("Pitch", m_pitch)("Looping", m_isLooping)("Channel", m_channel);
    f("PlaysAutomatically", m_playsAutomatically)("Play", &Voice::Play)("Stop", &Voice::Stop);
}

void Voice::SetClip(std::shared_ptr<SoundClip> clip) {
    if (clip == m_clip) return;
    Stop();
    m_clip = std::move(clip);
}

void Voice::Play() {
    Stop();
    if (!m_clip) return;
    if (!IsActiveAndEnabled()) {
        WriteLog(LogLevel::Warning, "The voice on " + Object().Name() + " is switched off and can't play " + m_clip->Name());
        return;
    }
    m_isPlaying = true;
    m_isFresh = true;
    m_time = 0;
    GetEngine().GetSound().m_playing.push_back(this);
}

void Voice::Stop() {
    if (!m_isPlaying) return;
    if (m_source) m_source->Hush();
    End();
}

// Stops playing. The source fades out by itself.
void Voice::End() {
    Sound& sound = GetEngine().GetSound();
    if (m_source) sound.m_fading.push_back(std::move(m_source));
    std::erase(sound.m_playing, this);
    m_isPlaying = false;
}

void Voice::OnEnabled() {
    if (m_playsAutomatically) Play();
}

void Voice::OnDisabled() { Stop(); }

// The sound begins here and not in Play, with all that was set for it in the same frame.
void Voice::Advance(float seconds) {
    const float pitch = std::max(m_pitch, k_lowestPitch);
    const float volume = m_volume * (m_channel ? m_channel->Volume() : 1);
    if (std::exchange(m_isFresh, false)) {
        const Sound& sound = GetEngine().GetSound();
        // A run that records its sound uses no decoder thread, as with it music would begin at a slightly different moment each
        // time.
        JobThread* const decoder = GetEngine().Options().soundFile.empty() ? sound.m_decoder.get() : nullptr;
        if (sound.HasDevice()) m_source = SoundSource::Start(m_clip, m_isLooping, volume, pitch, decoder);
        return;
    }
    if (m_source) {
        m_source->SetLooping(m_isLooping);
        m_source->Set(volume, pitch);
        m_source->Feed(seconds);
    }
    m_time += seconds * pitch;
    if (m_time < m_clip->Length()) return;
    if (m_isLooping) {
        m_time = std::fmod(m_time, m_clip->Length());
    } else {
        End();
    }
}

}  // namespace engine
