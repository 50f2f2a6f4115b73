#pragma once

#include "kit/presentation/audio/audio_service.h"

namespace presentation {

// The audio service with the game's groups. Their names are also the keys under which the device keeps what is muted.
class GameAudioService : public AudioService {
public:
    static constexpr const char* k_musicGroupID = "Music";
    static constexpr const char* k_sfxGroupID = "SFX";
    static constexpr const char* k_uiGroupID = "UI";
    static constexpr const char* k_stingersMusicGroupID = "StingersMusic";
    static constexpr const char* k_stingersSfxGroupID = "StingersSFX";

    using AudioService::AudioService;

    // Turns a switch of the settings; true when the group is muted now.
    bool ToggleAudioGroupMute(std::string_view groupId) {
        const bool muted = !IsGroupMuted(groupId);
        SetGroupMuted(groupId, muted);
        return muted;
    }
};

}  // namespace presentation
