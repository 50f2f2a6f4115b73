#include "kit/presentation/audio/audio_triggers.h"

#include "engine/app/engine.h"
#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/audio/audio_data.h"
#include "kit/presentation/audio/audio_service.h"

namespace presentation {

using foundation::LogUtils;

namespace {

const engine::Registered<AudioTrigger> s_audioTrigger;
const engine::Registered<AudioMusicTrigger> s_audioMusicTrigger;
const engine::Registered<SequentialAudioDataIndexSaver> s_indexSaver;

}  // namespace

void AudioTrigger::Describe(engine::Fields& f) {
    f("AudioData", m_audioData)("PlayOnEnable", m_playOnEnable)("PlaySfx", &AudioTrigger::PlaySfx)("StopSfx", &AudioTrigger::StopSfx);
    f("PlaySfxWithData", &AudioTrigger::PlaySfxWithData)("StopSfxWithData", &AudioTrigger::StopSfxWithData);
    f("FadeOutSfxWithData", &AudioTrigger::FadeOutSfxWithData);
}

void AudioTrigger::OnEnabled() {
    if (m_playOnEnable) PlaySfx();
}

bool AudioTrigger::IsProvided(const std::shared_ptr<AudioData>& data, const char* operation) const {
    if (data) return true;
    LogUtils::ErrorLog(fmt::format("{} was called but no AudioData was provided on object `{}`", operation, Object().Name()), true);
    return false;
}

void AudioTrigger::PlaySfx() {
    if (IsProvided(m_audioData, "PlaySfx")) PlaySfxWithData(m_audioData);
}

void AudioTrigger::StopSfx() {
    if (IsProvided(m_audioData, "StopSfx")) m_audioData->StopSfx();
}

void AudioTrigger::PlaySfxWithData(std::shared_ptr<AudioData> data) {
    if (!IsProvided(data, "PlaySfxWithData")) return;
    if (AudioService::DebugLogs)
        LogUtils::DebugLog(fmt::format("PlaySfxWithData - Name: `{}`, GroupId: `{}`", data->Name(), data->GroupId()));
    data->PlaySfx();
}

void AudioTrigger::StopSfxWithData(std::shared_ptr<AudioData> data) {
    if (IsProvided(data, "StopSfxWithData")) data->StopSfx();
}

void AudioTrigger::FadeOutSfxWithData(std::shared_ptr<AudioData> data) {
    if (IsProvided(data, "FadeOutSfxWithData")) data->FadeOutSfx();
}

void AudioMusicTrigger::Describe(engine::Fields& f) {
    f("AudioData", m_audioData)("AudioGroup", m_audioGroup)("PlayOnAwake", m_playOnAwake)("Play", &AudioMusicTrigger::Play);
}

void AudioMusicTrigger::OnCreated() {
    if (m_playOnAwake) Play();
}

void AudioMusicTrigger::Play() {
    const auto service = AudioService::Running();
    if (!service || !m_audioData || !m_audioGroup) return;
    service->FadeOutGroup(m_audioGroup->Name());
    service->Play(*m_audioData);
}

void SequentialAudioDataIndexSaver::Describe(engine::Fields& f) { f("TrackIndexKey", m_trackIndexKey)("AudioData", m_audioData); }

void SequentialAudioDataIndexSaver::OnCreated() {
    m_audioData->OnSequentialClipIndexChangedEvent.Add(this, &SequentialAudioDataIndexSaver::OnSequentialClipIndexChanged);
    m_audioData->SetSequentialClipIndex(GetAudioTrackIndex());
}

int SequentialAudioDataIndexSaver::GetAudioTrackIndex() const { return GetEngine().GetPreferences().GetInt(m_trackIndexKey); }

void SequentialAudioDataIndexSaver::SetAudioTrackIndex(int index) { GetEngine().GetPreferences().Set(m_trackIndexKey, index); }

void SequentialAudioDataIndexSaver::OnSequentialClipIndexChanged(int index) {
    SetAudioTrackIndex(index);
    GetEngine().GetPreferences().Save();
}

}  // namespace presentation
