#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

namespace presentation {

class AudioData;
class AudioGroupData;

// Lets buttons and clips play sounds: its own one, or any that they name.
class AudioTrigger : public engine::Component {
public:
    void PlaySfx();
    void StopSfx();
    void PlaySfxWithData(std::shared_ptr<AudioData> data);
    void StopSfxWithData(std::shared_ptr<AudioData> data);
    void FadeOutSfxWithData(std::shared_ptr<AudioData> data);

    void Describe(engine::Fields& f) override;

protected:
    void OnEnabled() override;

private:
    // Whether there is a sound. A call without one is logged and does nothing.
    bool IsProvided(const std::shared_ptr<AudioData>& data, const char* operation) const;

    engine::Shared<AudioData> m_audioData;
    bool m_playOnEnable = false;
};

// A scene's music: it takes the place of what its group played before.
class AudioMusicTrigger : public engine::Component {
public:
    void Play();
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    engine::Shared<AudioData> m_audioData;
    engine::Shared<AudioGroupData> m_audioGroup;
    bool m_playOnAwake = false;
};

// Goes on with a playlist where the player last heard it, also after a restart.
class SequentialAudioDataIndexSaver : public engine::Component {
public:
    int GetAudioTrackIndex() const;
    void SetAudioTrackIndex(int index);
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnSequentialClipIndexChanged(int index);

    std::string m_trackIndexKey;  // the key in the device's preferences for the place in the playlist
    engine::Shared<AudioData> m_audioData;
};

}  // namespace presentation
