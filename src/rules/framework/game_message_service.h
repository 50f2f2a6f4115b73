#pragma once

#include <string>

#include "kit/framework/services/service.h"
#include "kit/framework/signals/message_service.h"

namespace match_scene {
enum class MatchOutcome;
struct LevelParameters;
}  // namespace match_scene

namespace framework {

enum class GameMessageEnum {
    EnteredScene,
    CeremonyStarted,
    CeremonyEvent,
    CeremonyEnded,
    TapToContinue,
    BoardTokenSelected,
    MatchGame_LevelResult,
    MatchGame_SessionModeChanged,
    MatchGame_CommandProcessed,
    FTUEBlocked,
    MinigameDigEvent_HideCover,
    MinigameDigEvent_Close,
    MedallionShown
};

// Puts the game's moments into words, so that a step of the tutorial can wait for one without knowing who brings it about. A
// message is a member's name, alone or with keys behind it: "EnteredScene", "EnteredScene_World".
class GameMessageService : public GameMessageServiceBase<GameMessageEnum>, public IService {
public:
    // These messages are heard without their key first, then with it.
    void ReceiveEnteredSceneMessage(const std::string& sceneName);
    void ReceiveTapToContinueMessage(const std::string& key);
    void ReceiveBoardTokenSelectedMessage(const std::string& key);
    void ReceiveMatchGameResultMessage(match_scene::MatchOutcome outcome);
    void ReceiveMatchGameCommandProcessedMessage(const std::string& commandText);
    // This message is heard in the same way, then also with the level's index, and with its ID.
    void ReceiveMatchGameSessionModeChangedMessage(const std::string& modeKey, const match_scene::LevelParameters& levelParameters);

    // These messages are heard only with their keys.
    void ReceiveCeremonyStartedMessage(const std::string& ceremonyKey);
    void ReceiveCeremonyEventMessage(const std::string& ceremonyKey, const std::string& eventKey);
    void ReceiveCeremonyEndedMessage(const std::string& ceremonyKey);
    void ReceiveFTUEBlockedMessage(const std::string& name);

    // These messages are heard with their key first, then without.
    void ReceiveMinigameDigHideCoverMessage(int hideIndex) { RecieveMessage(GameMessageEnum::MinigameDigEvent_HideCover, hideIndex); }
    void ReceiveMedallionShownMessage(const std::string& medallionId) { RecieveMessage(GameMessageEnum::MedallionShown, medallionId); }

    void ReceiveMinigameDigHideCloseMessage() { RecieveMessage(GameMessageEnum::MinigameDigEvent_Close); }

private:
    void ReceiveKeyed(GameMessageEnum message, const std::string& key);
    void ReceiveBareAndKeyed(GameMessageEnum message, const std::string& key);
    void ReceiveMessageWithMatchGameLevelAppended(const std::string& message, const match_scene::LevelParameters& levelParameters);
};

}  // namespace framework
