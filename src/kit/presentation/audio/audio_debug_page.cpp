/*
 * A debug view for listening to sounds and muting their groups, with a page that lists the sounds
 * to choose from. Choosing an entry hands its sound to the AudioPlayerView, which shows the name
 * and turns the dropdown to the sound's group. Mutes and playback go through the running
 * AudioService, so without one the buttons and the mute toggle change nothing in the game. The
 * mute toggle follows the group in the dropdown, which need not be that of the chosen sound.
 */
#include "kit/presentation/audio/audio_debug_page.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/toggle.h"
#include "kit/debug/filtered_list_view.h"
#include "kit/presentation/audio/audio_data.h"
#include "kit/presentation/audio/audio_service.h"

namespace presentation {

namespace {

const engine::Registered<AudioPlayerView> s_audioPlayerView;
const engine::Registered<AudioFinderDebugPage> s_audioFinderDebugPage;

}  // namespace

void AudioPlayerView::Describe(engine::Fields& f) {
    f("SelectedAssetLabel", m_selectedAssetLabel)("MixerGroupDropdown", m_mixerGroupDropdown)("MixerMuteToggle", m_mixerMuteToggle);
    f("DebugLogsToggle", m_debugLogsToggle)("PlaySelectedAudio", &AudioPlayerView::PlaySelectedAudio);
    f("StopSelectedAudio", &AudioPlayerView::StopSelectedAudio);
}

void AudioPlayerView::OnStarted() {
    engine::List<std::string> groups;
    // Only groups that are in memory at this moment get into the list; it isn't filled again
    // later.
    for (const auto& group : GetEngine().GetAssets().Held<AudioGroupData>()) groups.Add(group->Name());
    m_mixerGroupDropdown->SetOptions(std::move(groups));
    m_mixerGroupDropdown->Changed().Add(this, &AudioPlayerView::SetMuteButtonState);
    m_mixerMuteToggle->Changed().Add(this, &AudioPlayerView::ToggleMute);
    m_debugLogsToggle->Changed().Add(this, &AudioPlayerView::ToggleDebugLogs);
    // The switch for the logs is static in the service, so it may be on already. The toggle takes
    // over that value instead of setting its own.
    m_debugLogsToggle->SetOnSilently(AudioService::DebugLogs);
    // The argument is ignored: the method reads the group from the dropdown. The call is needed so
    // that the toggle is right before anyone has changed the choice.
    SetMuteButtonState(0);
}

std::string AudioPlayerView::GroupId() const {
    const auto& options = m_mixerGroupDropdown->Options();
    // Without options there is nothing that the dropdown's value could index, so the name stays
    // empty.
    return options.empty() ? std::string() : options[static_cast<std::size_t>(m_mixerGroupDropdown->Value())];
}

// The sound must not be null, as its name is read at once. The view shares ownership, so the
// chosen sound stays in memory until another replaces it.
void AudioPlayerView::SetSelectedAsset(std::shared_ptr<AudioData> data) {
    m_selectedAudio = std::move(data);
    m_selectedAssetLabel->SetText(m_selectedAudio->Name());
    const int group = m_mixerGroupDropdown->Options().IndexOf(m_selectedAudio->GroupId());
    // The index is negative when the sound's group isn't listed. The dropdown then keeps its
    // former group, and the mute toggle goes on working on that one.
    if (group >= 0) m_mixerGroupDropdown->SetValue(group);
}

void AudioPlayerView::PlaySelectedAudio() {
    if (m_selectedAudio) m_selectedAudio->PlaySfx();
}

void AudioPlayerView::StopSelectedAudio() {
    if (m_selectedAudio) m_selectedAudio->StopSfx();
}

void AudioPlayerView::SetMuteButtonState(int) {
    // Set silently, because this only shows the state; a change that was reported would come back
    // through ToggleMute as if the tester had made it.
    if (const auto service = AudioService::Running()) m_mixerMuteToggle->SetOnSilently(service->IsGroupMuted(GroupId()));
}

void AudioPlayerView::ToggleMute(bool isMuted) {
    if (const auto service = AudioService::Running()) service->SetGroupMuted(GroupId(), isMuted);
}

void AudioPlayerView::ToggleDebugLogs(bool isOn) { AudioService::DebugLogs = isOn; }

void AudioFinderDebugPage::Describe(engine::Fields& f) {
    // The base class describes its own fields first, so that those of the page are kept beside
    // these two.
    DebugMenuPage::Describe(f);
    f("AssetListView", m_assetListView)("AudioPlayerView", m_audioPlayerView);
}

void AudioFinderDebugPage::OnPageOpened() {
    // The callback has to be in place before SetupContent is called below. It asks for the held
    // sounds only when it runs, so reopening the page shows what is in memory then.
    m_assetListView->OnSetupContent = [this](debug::FilteredListView::Content& content) {
        for (const auto& data : GetEngine().GetAssets().Held<AudioData>()) {
            // Each entry captures its sound by shared pointer, so a listed sound can't be unloaded
            // between filling the list and the tester's choice.
            content[data->Name()] = [this, data](const std::string&) { m_audioPlayerView->SetSelectedAsset(data); };
        }
    };
    m_assetListView->SetupContent();
}

}  // namespace presentation
