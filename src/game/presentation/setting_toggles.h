#pragma once

namespace framework {
class IFlowMessage;
}

namespace haptics {
class GameHapticsService;
}

namespace presentation {

class GameAudioService;

// Turns the setting that the message names, and the switch that sent it; false for any other message. The settings of the board and
// of a level share these switches.
bool TryToggleSetting(const framework::IFlowMessage& message, GameAudioService& audio, haptics::GameHapticsService& haptics);

}  // namespace presentation
