#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/ref.h"

namespace framework {

class IFlowInput;

// What views, inputs and game code tell a flow state: "Close", "Roll". The state looks at the text.
class IFlowMessage {
public:
    // What a state made of a message.
    enum class ProcessResult {
        OK_Ignored,
        OK_Actioned,
        OK_ActionedExclusive,  // the other messages of this frame are not to be looked at
        Error
    };

    virtual ~IFlowMessage() = default;
    virtual std::string AsString() const = 0;
};

class StringFlowMessage : public IFlowMessage {
public:
    explicit StringFlowMessage(std::string message) : m_message(std::move(message)) {}

    const std::string& Message() const { return m_message; }
    std::string AsString() const override { return m_message; }

private:
    const std::string m_message;
};

// Sent by a button, a toggle or a key in a view; its text is the input's name.
class InputFlowMessage : public IFlowMessage {
public:
    explicit InputFlowMessage(engine::Ref<IFlowInput> input);
    ~InputFlowMessage() override;

    const engine::Ref<IFlowInput>& Input() const { return m_input; }
    std::optional<std::string> Name() const;
    std::string AsString() const override;

private:
    const engine::Ref<IFlowInput> m_input;
};

}  // namespace framework
