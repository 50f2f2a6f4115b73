#pragma once

#include <memory>
#include <set>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace engine {

class Sound;
class SoundClip;
class SoundSource;

// A group of the mixer that voices play through, such as music or effects. Known by its name. It can make room for others: while
// one of them is heard, it sinks.
class SoundChannel : public Asset {
public:
    // The volume as it is now.
    float Volume() const { return m_volume * m_share; }

    void Describe(Fields& f) override;

private:
    friend class Sound;

    // Sinks or rises. Called once a frame, with all channels that are heard in it.
    void MakeRoom(const std::set<const SoundChannel*>& heard, float seconds);

    static constexpr float k_sunkenShare = 0.3f, k_sinkingSeconds = 0.15f, k_risingSeconds = 0.7f;

    float m_volume = 1;
    float m_share = 1;
    List<std::shared_ptr<SoundChannel>> m_makesRoomFor;
};

// Plays one sound at a time, equally loud from everywhere. Its time passes with the frames, whether or not anything can
// be heard.
class Voice : public Component {
public:
    Voice();
    ~Voice() override;

    const std::shared_ptr<SoundClip>& Clip() const { return m_clip; }
    // Sets the sound; stops what plays, unless it is the same clip.
    void SetClip(std::shared_ptr<SoundClip> clip);
    float Volume() const { return m_volume; }
    void SetVolume(float volume) { m_volume = volume; }
    // How fast and how high the sound plays: 2 is twice as fast and an octave higher.
    float Pitch() const { return m_pitch; }
    void SetPitch(float pitch) { m_pitch = pitch; }
    bool IsLooping() const { return m_isLooping; }
    void SetLooping(bool isLooping) { m_isLooping = isLooping; }
    const std::shared_ptr<SoundChannel>& Channel() const { return m_channel; }
    void SetChannel(std::shared_ptr<SoundChannel> channel) { m_channel = std::move(channel); }

    // Plays the sound from the start, also when it plays already.
    void Play();
    void Stop();
    bool IsPlaying() const { return m_isPlaying; }
    // How many seconds into the clip the voice is.
    float Time() const { return m_time; }

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Sound;

    void Advance(float seconds);
    void End();

    static constexpr float k_lowestPitch = 0.01f;

    Shared<SoundClip> m_clip;
    Shared<SoundChannel> m_channel;
    float m_volume = 1;
    float m_pitch = 1;
    bool m_isLooping = false;
    bool m_playsAutomatically = false;

    bool m_isPlaying = false;
    bool m_isFresh = false;
    float m_time = 0;
    std::unique_ptr<SoundSource> m_source;  // absent where nothing can be heard
};

}  // namespace engine
