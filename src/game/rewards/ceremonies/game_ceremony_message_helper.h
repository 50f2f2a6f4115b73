#pragma once

#include <string>
#include <utility>

#include "rules/framework/game_message_service.h"

namespace rewards {

// Tells the tutorial how far one ceremony has come.
class GameCeremonyMessageHelper {
public:
    GameCeremonyMessageHelper(framework::GameMessageService& service, std::string ceremonyKey)
        : m_service(service), m_ceremonyKey(std::move(ceremonyKey)) {}

    void Start() { m_service.ReceiveCeremonyStartedMessage(m_ceremonyKey); }
    void SendEvent(const std::string& event) { m_service.ReceiveCeremonyEventMessage(m_ceremonyKey, event); }
    // The events are called "0", "1", "2" and so on, until the helper is reset.
    void SendIndexedEvent() { SendEvent(std::to_string(m_index++)); }
    void Reset() { m_index = 0; }
    void End() { m_service.ReceiveCeremonyEndedMessage(m_ceremonyKey); }

private:
    framework::GameMessageService& m_service;
    const std::string m_ceremonyKey;
    int m_index = 0;
};

}  // namespace rewards
