#include "game/presentation/setting_toggles.h"

#include "kit/framework/widgets/toggles.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/presentation/audio/game_audio_service.h"

namespace presentation {

bool TryToggleSetting(const framework::IFlowMessage& message, GameAudioService& audio, haptics::GameHapticsService& haptics) {
    const std::string name = message.AsString();
    bool isOff = false;
    if (name == "ToggleMusic") {
        isOff = audio.ToggleAudioGroupMute(GameAudioService::k_musicGroupID);
        audio.SetGroupMuted(GameAudioService::k_stingersMusicGroupID, isOff);
    } else if (name == "ToggleSFX") {
        isOff = audio.ToggleAudioGroupMute(GameAudioService::k_sfxGroupID);
        audio.SetGroupMuted(GameAudioService::k_uiGroupID, isOff);
        audio.SetGroupMuted(GameAudioService::k_stingersSfxGroupID, isOff);
    } else if (name == "ToggleHaptics") {
        haptics.SetEnabled(!haptics.Enabled());
        isOff = !haptics.Enabled();
    } else {
        return false;
    }
    const auto* const press = dynamic_cast<const framework::FISettingsToggleButton::FISettingsToggleButtonMessage*>(&message);
    if (press && press->ToggleMono()) press->ToggleMono()->ToggleButton(isOff, false, false);
    return true;
}

}  // namespace presentation
