#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "kit/debug/debug_menu_page.h"

namespace debug {
class FilteredListView;
}

namespace engine {
class Dropdown;
class Label;
class Toggle;
}  // namespace engine

namespace presentation {

class AudioData;

// Plays the sound that a tester has chosen, and mutes groups.
class AudioPlayerView : public engine::Component {
public:
    void SetSelectedAsset(std::shared_ptr<AudioData> data);
    void PlaySelectedAudio();
    void StopSelectedAudio();
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    // The group that is chosen in the list.
    std::string GroupId() const;
    void SetMuteButtonState(int option);
    void ToggleMute(bool isMuted);
    void ToggleDebugLogs(bool isOn);

    engine::Ref<engine::Label> m_selectedAssetLabel;
    engine::Ref<engine::Dropdown> m_mixerGroupDropdown;
    engine::Ref<engine::Toggle> m_mixerMuteToggle;
    engine::Ref<engine::Toggle> m_debugLogsToggle;
    std::shared_ptr<AudioData> m_selectedAudio;
};

// Lists the sounds that are in memory at present for the player beside it.
class AudioFinderDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<debug::FilteredListView> m_assetListView;
    engine::Ref<AudioPlayerView> m_audioPlayerView;
};

}  // namespace presentation
