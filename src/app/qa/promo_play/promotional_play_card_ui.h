#pragma once

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "services/promo_play/event_card.h"

namespace engine {
class Button;
class Label;
class Template;
}  // namespace engine

namespace promo_play {
class PromotionalPlayService;
}

namespace qa {

// Tells of a tap on a slot with the slot's number.
class ButtonParameter : public engine::Component {
public:
    engine::Listeners<int> OnSlotClick;

    void SetSlot(int slot) { m_slot = slot; }
    void OnClick() { OnSlotClick(m_slot); }

    void Describe(engine::Fields& f) override;

private:
    int m_slot = 0;  // the slot's number, counted from 1
};

// The scratch card in play, as a button for each slot.
class PromotionalPlayCardUI : public engine::Component {
public:
    // Raised when the view is closed.
    engine::Listeners<> completionCallback;

    // Shows the service's card; no slots without one.
    engine::Task<> SetPromotionalPlay(promo_play::PromotionalPlayService& service);

    void Describe(engine::Fields& f) override;

private:
    void AddSlot(int slot);
    engine::Task<> OnScratchButtonClick(int slot);
    void EndGame(const promo_play::ScratchResult& scratch);
    void UpdateButtons(const promo_play::EventCardState& cardState);
    void OnClose();

    engine::Shared<engine::Template> m_buttonTemplate;
    engine::Ref<engine::SceneObject> m_scratchButtonsParent;
    engine::Ref<engine::Label> m_outputText, m_gameEndOutputText;

    engine::Ref<promo_play::PromotionalPlayService> m_promotionalPlayService;
    engine::List<engine::Button*> m_slotButtons;
    bool m_scratching = false;
    bool m_gameFinished = false;
};

}  // namespace qa
