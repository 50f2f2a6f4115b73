#include "game/hud/medallions/medallion_input.h"

#include <memory>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace hud {

static const engine::Registered<MessageDisplayer> s_messageDisplayer;

FIEventMedallion::EventMedallionPressedMessage::EventMedallionPressedMessage(FIEventMedallion& sourceButton)
    : ButtonPressedMessage(sourceButton), m_sourceButton(sourceButton) {}

engine::Maybe<framework::FlowState> FIEventMedallion::EventMedallionPressedMessage::TryCreateNextFlowState(
    world::WorldSceneServices& services) const {
    return m_sourceButton ? m_sourceButton->TryCreateNextFlowState(services) : nullptr;
}

void FIEventMedallion::OnPressed() { SendMessage(std::make_shared<EventMedallionPressedMessage>(*this)); }

void MessageDisplayer::Describe(engine::Fields& f) { f("TextLabel", m_textLabel); }

void MessageDisplayer::DisplayMessageWithKey(const std::string& key) {
    m_textLabel->LocaliseWithKey(key);
    Object().Find<presentation::AnimationFSMMono>()->GoToState(k_presentState);
}

void MessageDisplayer::DisplayMessage(const std::string& text) {
    m_textLabel->SetLocalisedKey({});
    m_textLabel->SetText(text);
    Object().Find<presentation::AnimationFSMMono>()->GoToState(k_presentState);
}

}  // namespace hud
