#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "kit/presentation/audio/audio_track.h"

namespace engine {
class FrameTime;
class Preferences;
}  // namespace engine

namespace presentation {

class AudioGroupData;
class BaseAudioProvider;

// Remembers which groups the player has muted on this device.
class AudioModel {
public:
    explicit AudioModel(engine::Preferences& preferences) : m_preferences(preferences) {}

    bool IsMuted(std::string_view groupId) const;
    void SetMuted(std::string_view groupId, bool muted);

private:
    engine::Preferences& m_preferences;
};

// Plays the game's sounds. Each group has its own voices, so a shower of effects never takes one from the music. A sound that
// plays too often or too soon after itself is dropped, or takes the place of the oldest one, which fades away.
class AudioService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    // Whether each sound that a trigger plays is logged, for the audio debug page.
    static inline bool DebugLogs = false;

    // The app's audio service, for sounds that play themselves; none while there is no app.
    static engine::Maybe<AudioService> Running();

    AudioService(BaseAudioProvider& audioProvider, AudioModel audioModel, const engine::FrameTime& time, engine::Random& random);

    // Plays a sound and answers its voice; none when the sound was dropped.
    engine::Maybe<engine::Voice> Play(AudioData& sound);
    engine::Maybe<engine::Voice> Play(std::string_view id);

    // Stops all voices that play this sound; without a duration at once.
    void Stop(const AudioData& sound, float fadeDuration);
    void Stop(std::string_view id, float fadeDuration);
    // Fades the sounds out, each in the time that its own settings give.
    void FadeOut(const AudioData& sound);
    void FadeOut(std::string_view id);
    void FadeOutGroup(std::string_view groupId);

    bool IsGroupMuted(std::string_view groupId) { return GetGroup(groupId).muted; }
    void SetGroupMuted(std::string_view groupId, bool muted);

    void Update() override;

private:
    struct AudioGroup {
        std::shared_ptr<AudioGroupData> data;  // without data, the group has any number of voices and no channel of the mixer
        bool muted = false;
        std::vector<std::unique_ptr<AudioTrack>> playingTracks;
        std::vector<std::unique_ptr<AudioTrack>> freeTracks;
    };

    AudioGroup& GetGroup(std::string_view groupId);
    // A track for the sound, among the group's playing ones; none when it may not play now.
    AudioTrack* GrantTrack(AudioGroup& group, const AudioData& sound);
    AudioTrack* Steal(AudioGroup& group, std::vector<AudioTrack*> candidates, int limit);
    AudioTrack* FreshTrack(AudioGroup& group);
    static void FreeEndedTracks(AudioGroup& group);

    BaseAudioProvider& m_audioProvider;
    AudioModel m_audioModel;
    const engine::FrameTime& m_time;
    engine::Random& m_random;
    engine::OrderedMap<std::string, std::unique_ptr<AudioGroup>> m_activeGroups;  // in the order of first use
};

}  // namespace presentation
