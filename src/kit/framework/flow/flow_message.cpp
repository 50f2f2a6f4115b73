/*
 * Takes a message's name and text from its input at each call; with an empty reference, Name gives
 * none and AsString an empty text.
 */
#include "kit/framework/flow/flow_message.h"

#include "kit/framework/flow/i_flow_input.h"

namespace framework {

InputFlowMessage::InputFlowMessage(engine::Ref<IFlowInput> input) : m_input(std::move(input)) {}

InputFlowMessage::~InputFlowMessage() = default;

std::optional<std::string> InputFlowMessage::Name() const { return m_input ? std::optional(m_input->Name()) : std::nullopt; }

std::string InputFlowMessage::AsString() const { return m_input ? m_input->AsString() : std::string(); }

}  // namespace framework
