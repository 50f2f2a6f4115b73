#pragma once

#include <string>

// What live events tell of themselves.
namespace analytics {

enum class EventInteractionContext {
    EventIntroPopup,
    EventProgressPopup,
    EventEndedPopup,
    EventTermsPopup,
    EventPrizesPopup,
    EventLoginPopup,
    EventInfoPopup,
    EventMainPopup,
    EventCardPickerPopup,
    EventRaceEndedPopup,
    EventMedallionPressed,
    HomeScreenAutoPopup
};

enum class GameEventType {
    RewardTrackEvent,
    MultiplierLeaderboardEvent,
    SweepStakeEvent,
    CompetitiveBurstEvent,
    BoardCollectionEvent,
    EndOfContentEvent,
    PictureRevealEvent,
    ChainOfferEvent,
    MinigameDigEvent
};

// How a screen ended: one of these texts, or the name of one of the values below.
struct EventPopupOutcomes {
    static constexpr const char* PopupClosed = "PopupClosed";
    static constexpr const char* InfoPopup = "InfoPopup";
    static constexpr const char* GrandPrize = "GrandPrize";
    static constexpr const char* RollPressed = "RollPressed";
    static constexpr const char* TiersClaimed = "TiersClaimed";
    static constexpr const char* TileCleared = "TileCleared";
};
enum class EventInteractionOutcome { PopupClosed, PopupAccepted, TermsAccepted };

// The player has seen a screen of a live event.
struct EventInteractionSignal {
    EventInteractionContext Context{};
    GameEventType EventType{};
    int EventGoal = 0;
    int EventProgress = 0;
    std::string Outcome;  // may be empty
};

// An ordinary reward held the currency of a live event.
struct EventCurrencyCacheUsedSignal {
    std::string EventID;
    int Quantity = 0;
    std::string Context;  // the id of the collectable item
};

}  // namespace analytics
