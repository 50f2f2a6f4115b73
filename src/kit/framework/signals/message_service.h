#pragma once

#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/listeners.h"

namespace framework {

// A channel of messages of one type: every listener hears each at once.
template <class T>
class MessageServiceBase : public engine::Living {
public:
    virtual void RecieveMessage(const T& message) { MessageReceivedEvent.Raise(message); }

    engine::Listeners<const T&> MessageReceivedEvent;
};

// Names moments of the game in plain texts, for the tutorial to wait for: "EnteredScene". One that concerns something in
// particular is sent twice, with its parameter and without: "EnteredScene_World", "EnteredScene".
template <class MessageEnum>
class GameMessageServiceBase : public MessageServiceBase<std::string> {
public:
    using MessageServiceBase::RecieveMessage;
    void RecieveMessage(MessageEnum message) { RecieveMessage(engine::EnumName(message)); }
    void RecieveMessage(MessageEnum message, const std::string& parameter) {
        RecieveMessage(engine::EnumName(message) + "_" + parameter);
        RecieveMessage(message);
    }
    void RecieveMessage(MessageEnum message, int parameter) { RecieveMessage(message, std::to_string(parameter)); }
};

}  // namespace framework
