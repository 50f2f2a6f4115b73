#pragma once

#include <string>

namespace analytics {

enum class EventInteractionContext { EventIntroPopup, EventProgressPopup, EventEndedPopup, EventMedallionPressed, EventPrizesPopup };
enum class GameEventType { RewardTrackEvent, SweepStakeEvent = 2 };

// The player has seen a screen of a live event.
struct EventInteractionSignal {
    EventInteractionContext Context{};
    GameEventType EventType{};
    int EventGoal = 0;
    int EventProgress = 0;
    std::string Outcome;
};

}  // namespace analytics
