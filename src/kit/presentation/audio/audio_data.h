#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "kit/foundation/utils/randomizable_float.h"

namespace engine {
class Random;
class SoundChannel;
class SoundClip;
}  // namespace engine

namespace presentation {

// Sounds that share a channel of the mixer, a mute switch and a number of voices: music, effects. Known by its asset's name.
class AudioGroupData : public engine::Asset {
public:
    const std::shared_ptr<engine::SoundChannel>& Group() const { return m_audioMixerGroup; }
    int MaxCapacity() const { return m_maxCapacity; }

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::SoundChannel> m_audioMixerGroup;
    int m_maxCapacity = 1;  // voices that play at once
};

enum class PlaybackMode { Single, Sequential, Random };

// What happens when a sound wants a voice, but it or its group has as many as are allowed: it is dropped, or takes the oldest one's.
enum class LimitReachedRule { Ignore, Steal };

// How one sound of the game is played, and which recordings it has. Clips and buttons that name it play it themselves.
class AudioData : public engine::Asset, public engine::Living {
public:
    std::string GroupId() const { return m_audioGroup ? m_audioGroup->Name() : std::string(); }

    // The next recording by the playback mode; none when the sound has no recordings. Ask once for each time that the sound is
    // played.
    std::shared_ptr<engine::SoundClip> NextClip(engine::Random& random);
    // The index of the recording that comes next when they are played in sequence.
    int SequentialClipIndex() const { return m_sequentialClipIndex; }
    void SetSequentialClipIndex(int index) { m_sequentialClipIndex = index; }
    engine::Listeners<int> OnSequentialClipIndexChangedEvent;

    // The volume for one playing: a little different each time, if the sound wants that.
    float DrawVolume(engine::Random& random) const { return m_volume.Value(random); }
    float DrawPitch(engine::Random& random) const { return m_pitch.Value(random); }
    bool IsLooping() const { return m_looping; }
    // How many seconds the sound takes to become loud, and to fade.
    float FadeInDuration() const { return m_fadeInDuration; }
    float FadeOutDuration() const { return m_fadeOutDuration; }

    // How many seconds must pass before the sound plays again.
    float Cooldown() const { return m_cooldown; }
    // How often the sound may play at once; 0 for any number.
    int MaxInstances() const { return m_maxInstances; }
    presentation::LimitReachedRule LimitReachedRule() const { return m_limitReachedRule; }

    // These three play, stop and fade the sound on the running game's audio service; without a service they do nothing.
    void PlaySfx();
    void StopSfx();
    void FadeOutSfx();

    void Describe(engine::Fields& f) override;
    void OnLoaded() override;

private:
    engine::Shared<AudioGroupData> m_audioGroup;
    PlaybackMode m_playbackMode = PlaybackMode::Single;
    engine::Shared<engine::SoundClip> m_clip;
    engine::List<std::shared_ptr<engine::SoundClip>> m_clips;  // for all playback modes but Single
    foundation::RandomizableFloat m_volume;
    foundation::RandomizableFloat m_pitch;
    bool m_looping = false;
    float m_fadeInDuration = 0;
    float m_cooldown = 0.1f;
    int m_maxInstances = 1;
    presentation::LimitReachedRule m_limitReachedRule = presentation::LimitReachedRule::Steal;
    float m_fadeOutDuration = 0.1f;
    int m_sequentialClipIndex = 0;
};

// The sounds of a game piece, by the messages that it receives.
class AudioDictionarySO : public engine::Asset {
public:
    const engine::OrderedMap<std::string, std::shared_ptr<AudioData>>& Dictionary() const { return m_dictionary; }
    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<AudioData>> m_dictionary;
};

}  // namespace presentation
