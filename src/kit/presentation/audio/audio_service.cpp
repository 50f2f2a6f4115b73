/*
 * Plays sounds on a limited number of voices per group and remembers which groups are muted. A
 * request finds its group, which is set up on first use, then GrantTrack refuses it or supplies a
 * track, and the track plays the sound. Tracks move between the group's playing and free lists, so
 * voices are reused within a group. Update has to run every frame: it advances the playing tracks
 * and returns the ended ones to the free list.
 */
#include "kit/presentation/audio/audio_service.h"

#include "engine/app/frame_time.h"
#include "engine/app/preferences.h"
#include "engine/sound/voice.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/presentation/audio/audio_data.h"

namespace presentation {

// The group's name is itself the key in the preferences, and 1 stands for muted.
bool AudioModel::IsMuted(std::string_view groupId) const { return m_preferences.GetInt(groupId) == 1; }

void AudioModel::SetMuted(std::string_view groupId, bool muted) {
    // The bool counts as 0 or 1 in this comparison. Leaving early spares a save when nothing
    // changes.
    if (m_preferences.GetInt(groupId) == muted) return;
    m_preferences.Set(groupId, muted ? 1 : 0);
    m_preferences.Save();
}

// Empty when there is no app, so callers must check the result each time.
engine::Maybe<AudioService> AudioService::Running() {
    const auto app = framework::AppMono::Instance();
    return app ? app->GetServiceManager().GetServiceImplementing<AudioService>() : nullptr;
}

AudioService::AudioService(BaseAudioProvider& audioProvider, AudioModel audioModel, const engine::FrameTime& time, engine::Random& random)
    : m_audioProvider(audioProvider), m_audioModel(audioModel), m_time(time), m_random(random) {}

// The group is held by pointer, so the reference stays valid when the map grows. If its asset
// can't be loaded, the group remains without data, which means no mixer channel and no capacity
// limit, and loading isn't tried again.
AudioService::AudioGroup& AudioService::GetGroup(std::string_view groupId) {
    std::unique_ptr<AudioGroup>& group = m_activeGroups[groupId];
    if (!group) {
        group = std::make_unique<AudioGroup>();
        group->data = m_audioProvider.TryLoadAudioGroup(groupId);
        group->muted = m_audioModel.IsMuted(groupId);
    }
    return *group;
}

engine::Maybe<engine::Voice> AudioService::Play(AudioData& sound) {
    AudioGroup& group = GetGroup(sound.GroupId());
    AudioTrack* track = GrantTrack(group, sound);
    if (!track) return {};
    track->Play(sound, group.data ? group.data->Group() : nullptr, m_random, m_time.Frame());
    // A muted group still gets its sounds played, only silently, so the volume must be set right
    // after the start.
    track->ShowVolume(group.muted);
    return track->Source();
}

engine::Maybe<engine::Voice> AudioService::Play(std::string_view id) {
    const auto sound = m_audioProvider.TryLoadAudioData(id);
    return sound ? Play(*sound) : nullptr;
}

AudioTrack* AudioService::GrantTrack(AudioGroup& group, const AudioData& sound) {
    std::vector<AudioTrack*> all, instances;
    for (const auto& track : group.playingTracks) {
        all.push_back(track.get());
        if (track->AudioId() != sound.Name()) continue;
        // One track that is too young refuses the whole request. With a cooldown of 0.1, a track
        // at 0.05 seconds blocks the sound. The frame is compared as well, so that even with a
        // cooldown of 0 the sound starts only once per frame.
        if (track->StartFrame() == m_time.Frame() || track->PlayTime() < sound.Cooldown()) return nullptr;
        instances.push_back(track.get());
    }
    const int maxInstances = sound.MaxInstances();
    if (maxInstances > 0 && std::ssize(instances) >= maxInstances) {
        return sound.LimitReachedRule() == LimitReachedRule::Steal ? Steal(group, std::move(instances), maxInstances) : nullptr;
    }
    // At least 1 for a group with data, because Steal relies on a limit that isn't 0.
    const int maxCapacity = group.data ? std::max(group.data->MaxCapacity(), 1) : 0;  // 0: no limit
    if (maxCapacity > 0 && std::ssize(all) >= maxCapacity) return Steal(group, std::move(all), maxCapacity);
    return FreshTrack(group);
}

// Frees a voice for a new sound: the oldest voice fades away beside it. If one is fading already, the next oldest fades, and the
// first is taken over.
AudioTrack* AudioService::Steal(AudioGroup& group, std::vector<AudioTrack*> candidates, int limit) {
    // Sorted by play time, since a track that was taken over keeps its old place in the list, so
    // the list isn't in order of age.
    std::stable_sort(candidates.begin(), candidates.end(), [](const auto* a, const auto* b) { return a->PlayTime() > b->PlayTime(); });
    // With a limit of 2 and tracks at 5 and 3 seconds, the first fades and a third track is added.
    // If the next sound comes during that fade, there are three: the second oldest fades, and the
    // oldest is cut off and reused.
    if (std::ssize(candidates) <= limit) {
        candidates[0]->FadeOut();
        return FreshTrack(group);
    }
    // There are at least two candidates here, as there are more than the limit and the limit is at
    // least 1.
    candidates[1]->FadeOut();
    candidates[0]->Stop();
    return candidates[0];
}

// A new voice is made only when the group has no free track. The track is on the playing list
// before it plays, so the caller must start it before FreeEndedTracks runs, which would take it
// back.
AudioTrack* AudioService::FreshTrack(AudioGroup& group) {
    if (group.freeTracks.empty()) {
        group.freeTracks.push_back(std::make_unique<AudioTrack>(m_audioProvider.CreateAudioSource()));
    }
    group.playingTracks.push_back(std::move(group.freeTracks.back()));
    group.freeTracks.pop_back();
    return group.playingTracks.back().get();
}

void AudioService::Stop(const AudioData& sound, float fadeDuration) {
    AudioGroup& group = GetGroup(sound.GroupId());
    for (const auto& track : group.playingTracks) {
        if (track->AudioId() != sound.Name()) continue;
        if (fadeDuration > 0) {
            track->FadeOut(fadeDuration);
        } else {
            track->Stop();
        }
    }
    // Done after the loop, because it erases from the list that the loop walks. Fading tracks stay
    // on the list until they have ended.
    FreeEndedTracks(group);
}

void AudioService::FreeEndedTracks(AudioGroup& group) {
    auto& playing = group.playingTracks;
    // Moves the ended tracks to the back and keeps the order of the others.
    const auto ended = std::stable_partition(playing.begin(), playing.end(), [](const auto& track) { return track->IsPlaying(); });
    for (auto track = ended; track != playing.end(); ++track) {
        (*track)->Stop();
        group.freeTracks.push_back(std::move(*track));
    }
    // The pointers in this part were moved away and are null now, so they must go before anyone
    // walks the list again.
    playing.erase(ended, playing.end());
}

void AudioService::Stop(std::string_view id, float fadeDuration) {
    // The sound is looked up, and loaded if need be, because its asset tells which group to
    // search.
    if (const auto sound = m_audioProvider.TryLoadAudioData(id)) Stop(*sound, fadeDuration);
}

void AudioService::FadeOut(const AudioData& sound) {
    for (const auto& track : GetGroup(sound.GroupId()).playingTracks) {
        if (track->AudioId() == sound.Name()) track->FadeOut();
    }
}

void AudioService::FadeOut(std::string_view id) {
    if (const auto sound = m_audioProvider.TryLoadAudioData(id)) FadeOut(*sound);
}

void AudioService::FadeOutGroup(std::string_view groupId) {
    for (const auto& track : GetGroup(groupId).playingTracks) track->FadeOut();
}

void AudioService::SetGroupMuted(std::string_view groupId, bool muted) {
    // Saved first, so that a group that is set up by the next line already reads the new value.
    // Its playing tracks are not stopped and run on while muted.
    m_audioModel.SetMuted(groupId, muted);
    AudioGroup& group = GetGroup(groupId);
    group.muted = muted;
    for (const auto& track : group.playingTracks) track->ShowVolume(muted);
}

// Fades by the unscaled time, as sounds don't slow down with the game.
void AudioService::Update() {
    for (const auto& [id, group] : m_activeGroups) {
        for (const auto& track : group->playingTracks) {
            if (track->IsPlaying()) track->Update(m_time.UnscaledDelta(), group->muted);
        }
        // Waits until the inner loop is done, as freeing shortens the list. A track that has ended
        // during this update is free again in the same frame.
        FreeEndedTracks(*group);
    }
}

}  // namespace presentation
