/*
 * Describes sounds and their groups as assets, chooses the recording for each playing and passes
 * requests to the running audio service. An AudioData holds settings and its place in the
 * sequence, but no voices; those belong to the service. The place in the sequence is announced
 * through an event whenever it moves, so that a listener can keep it and hand it back through
 * SetSequentialClipIndex, which raises nothing.
 */
#include "kit/presentation/audio/audio_data.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/presentation/audio/audio_service.h"

namespace presentation {

namespace {

const engine::Registered<AudioGroupData> s_audioGroupData;
const engine::Registered<AudioData> s_audioData;
const engine::Registered<AudioDictionarySO> s_audioDictionary;

}  // namespace

void AudioGroupData::Describe(engine::Fields& f) { f("AudioMixerGroup", m_audioMixerGroup)("MaxCapacity", m_maxCapacity); }

void AudioData::Describe(engine::Fields& f) {
    f("AudioGroup", m_audioGroup)("PlaybackMode", m_playbackMode)("Clip", m_clip)("Clips", m_clips)("Volume", m_volume)("Pitch", m_pitch);
    f("Looping", m_looping)("FadeInDuration", m_fadeInDuration)("Cooldown", m_cooldown)("MaxInstances", m_maxInstances);
    f("LimitReachedRule", m_limitReachedRule)("FadeOutDuration", m_fadeOutDuration);
}

void AudioData::OnLoaded() {
    // Single looks only at the one clip and the other modes only at the list, so a sound with a
    // filled list still gets the warning if its mode is Single and it has no clip.
    if (m_playbackMode == PlaybackMode::Single ? !m_clip : m_clips.empty())
        foundation::LogUtils::WarningLog("The sound " + Path() + " has no recording for its playback mode");
    if (!m_audioGroup)
        foundation::LogUtils::WarningLog("The sound " + Path() + " has no AudioGroup, so no setting of the player's mutes it");
}

void AudioDictionarySO::Describe(engine::Fields& f) { f("Dictionary", m_dictionary); }

// Moves the sequence on as a side effect, but only in Sequential mode. With three clips and a
// stored index of 2 it returns the third clip and stores 0; a stored 7 counts as 1.
std::shared_ptr<engine::SoundClip> AudioData::NextClip(engine::Random& random) {
    if (m_playbackMode == PlaybackMode::Single) return m_clip;
    if (m_clips.empty()) return nullptr;
    if (m_playbackMode == PlaybackMode::Random) return m_clips[static_cast<std::size_t>(random.Int(m_clips.Count()))];
    // The stored index may lie beyond the end: an earlier version of the sound had more clips.
    const int index = foundation::MathExtensions::BetterModulo(m_sequentialClipIndex, m_clips.Count());
    m_sequentialClipIndex = (index + 1) % m_clips.Count();
    // Listeners get the index of the recording that comes next, not of the one that is returned
    // now.
    OnSequentialClipIndexChangedEvent.Raise(m_sequentialClipIndex);
    return m_clips[static_cast<std::size_t>(index)];
}

void AudioData::PlaySfx() {
    if (const auto service = AudioService::Running()) service->Play(*this);
}

void AudioData::StopSfx() {
    // A fade of 0 seconds makes the service stop the voices at once; FadeOutSfx is the gentle way.
    if (const auto service = AudioService::Running()) service->Stop(*this, 0);
}

void AudioData::FadeOutSfx() {
    if (const auto service = AudioService::Running()) service->FadeOut(*this);
}

}  // namespace presentation
