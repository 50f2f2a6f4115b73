#include "app/qa/promo_play/promotional_play_card_ui.h"

#include "app/qa/promo_play/answer_text.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "services/promo_play/promotional_play_service.h"

namespace qa {

using promo_play::RequestResult;
using promo_play::ScratchResultType;

namespace {

const engine::Registered<ButtonParameter> s_buttonParameter;
const engine::Registered<PromotionalPlayCardUI> s_promotionalPlayCardUI;

void SetText(const engine::Button& button, std::string text) { button.Object().FindInChildren<engine::Label>()->SetText(std::move(text)); }

}  // namespace

void ButtonParameter::Describe(engine::Fields& f) { f("OnClick", &ButtonParameter::OnClick); }

void PromotionalPlayCardUI::Describe(engine::Fields& f) {
    f("ButtonTemplate", m_buttonTemplate)("ScratchButtonsParent", m_scratchButtonsParent)("OutputText", m_outputText);
    f("GameEndOutputText", m_gameEndOutputText)("OnClose", &PromotionalPlayCardUI::OnClose);
}

engine::Task<> PromotionalPlayCardUI::SetPromotionalPlay(promo_play::PromotionalPlayService& service) {
    m_promotionalPlayService = service;
    const auto [result, card] = co_await service.TryGetEventCardState();
    if (!card) co_return;
    for (int slot = 1; slot <= card->EventCardConfig.Slots; ++slot) AddSlot(slot);
    UpdateButtons(*card);
}

void PromotionalPlayCardUI::AddSlot(int slot) {
    engine::SceneObject& button = Object().GetStage().Create(*m_buttonTemplate, m_scratchButtonsParent.Get());
    button.SetName("Slot " + std::to_string(slot));
    button.Find<ButtonParameter>()->SetSlot(slot);
    button.Find<ButtonParameter>()->OnSlotClick.Add(this, &PromotionalPlayCardUI::OnScratchButtonClick);
    m_slotButtons.Add(button.Find<engine::Button>().Get());
    SetText(*m_slotButtons.back(), std::to_string(slot));
}

engine::Task<> PromotionalPlayCardUI::OnScratchButtonClick(int slot) {
    if (m_scratching || m_gameFinished) co_return;
    m_scratching = true;
    const auto [result, scratch] = co_await m_promotionalPlayService->TryScratch(slot);
    m_scratching = false;
    if (result != RequestResult::Success || !scratch) {
        const std::string failure = fmt::format("Failed to scratch slot {}, encountered error {}.", slot, engine::EnumName(result));
        engine::WriteLog(engine::LogLevel::Warning, failure);
        m_outputText->SetText(failure);
        co_return;
    }
    if (scratch->Result == ScratchResultType::Reward || scratch->Result == ScratchResultType::NoReward) EndGame(*scratch);
    if (scratch->EventCardState) UpdateButtons(*scratch->EventCardState);
    m_outputText->SetText(TextOf(*scratch));
    engine::WriteLog(engine::LogLevel::Info, "TNV IDs: [" + engine::Join(m_promotionalPlayService->GetTnvIds(), ", ") + "]");
}

void PromotionalPlayCardUI::EndGame(const promo_play::ScratchResult& scratch) {
    m_gameFinished = true;
    m_gameEndOutputText->SetText("Game Over - " + TextOf(scratch.Reward));
    for (engine::Button* button : m_slotButtons) button->SetInteractable(false);
}

void PromotionalPlayCardUI::UpdateButtons(const promo_play::EventCardState& cardState) {
    for (const auto& [slot, reward] : cardState.RevealedSlots) {
        engine::Button& button = *m_slotButtons[static_cast<std::size_t>(slot - 1)];
        button.SetInteractable(false);
        SetText(button, reward.id);
    }
}

void PromotionalPlayCardUI::OnClose() {
    completionCallback.RaiseEach("The end of a scratch card");
    Object().Destroy();
}

}  // namespace qa
