#include "game/world/tiles/jail_picker.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "game/world/prizes/picker_entries.h"
#include "rules/account/facets/ftue_sequences.h"
#include "rules/account/game_account.h"
#include "rules/board/data/biasing_settings.h"

namespace world {
namespace {

const engine::Registered<JailPickerEntryView> s_jailPickerEntry;
const engine::Registered<JailRewardMono> s_jailReward;
const engine::Registered<JailPickerMono> s_jailPicker;

}  // namespace

void JailVisualSettings::Describe(engine::Fields& f) {
    f("EscapeJailCardSprite", EscapeJailCardSprite)("StayInJailCardSprite", StayInJailCardSprite);
}

void JailPickerEntryView::Describe(engine::Fields& f) {
    CardPickerEntryView::Describe(f);
    f("TickImage", m_tickImage)("CrossImage", m_crossImage);
}

void JailPickerEntryView::SetOutcomeSymbol(bool success) {
    m_tickImage->Object().SetActive(success);
    m_crossImage->Object().SetActive(!success);
}

void JailPickerEntryView::HideOutcomeSymbol() {
    m_tickImage->Object().SetActive(false);
    m_crossImage->Object().SetActive(false);
}

void JailRewardMono::Describe(engine::Fields& f) { f("Graphics", m_graphics); }

void JailRewardMono::SetVisible(bool isVisible) {
    for (const auto& graphic : m_graphics) graphic->SetEnabled(isVisible);
}

void JailRewardViews::SetRewards(int lockedRewards) {
    m_lockedRewards = lockedRewards;
    UpdateLockedRewardVisibility();
}

void JailRewardViews::UpdateLockedRewardVisibility() {
    for (int index = 0; index < m_rewardMonos.Count(); ++index) m_rewardMonos[index]->SetVisible(index == m_lockedRewards);
}

void JailRewardViews::Reset() {
    for (const auto& picture : m_rewardMonos) picture->SetVisible(true);
}

void JailPickerMono::Describe(engine::Fields& f) {
    CardPickerMono::Describe(f);
    f("RewardMonos", RewardMonos)("MiniGameSettings", m_miniGameSettings)("JailVisualSettings", JailVisualSettings);
    f("FailCardRevealing", FailCardRevealing)("SuccessCardRevealing", SuccessCardRevealing)("CanvasGroup", m_canvasGroup);
}

const board::JailLogicSettings& JailPickerMono::JailLogicSettings() const {
    return engine::Maybe(m_miniGameSettings.get())->JailPickerSettings();
}

bool JailPickerMono::Interactable() const { return m_canvasGroup->IsInteractable() && CardPickerMono::Interactable(); }
void JailPickerMono::SetInteractability(bool isInteractable) { m_canvasGroup->SetInteractable(isInteractable); }

JailPickerView::JailPickerView(JailPickerMono& mono) : CardPickerView(mono, EntriesOfPicker(mono)), m_picker(mono) {}

void JailPickerView::OnStateChanged(StateEnum state) {
    if (state == StateEnum::Normal) {
        for (presentation::CardPickerEntryView* card : Entries()) {
            card->Mono().SetFrontImageSprite(m_picker.JailVisualSettings.StayInJailCardSprite);
            dynamic_cast<JailPickerEntryView&>(*card).HideOutcomeSymbol();
        }
    }
    CardPickerView::OnStateChanged(state);
}

void JailPickerView::OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) {
    CardPickerView::OnCardEnteringRevealingState(card);
    if (CurrentState() == StateEnum::Normal) return Decide(dynamic_cast<JailPickerEntryView&>(card));

    // After a lost game the last card shows where the way out was.
    const bool isWayOut = CurrentState() == StateEnum::Lost && CurrentNumberPicked() == Entries().Count();
    const JailVisualSettings& faces = m_picker.JailVisualSettings;
    card.Mono().SetFrontImageSprite(isWayOut ? faces.EscapeJailCardSprite : faces.StayInJailCardSprite);
}

void JailPickerView::Decide(JailPickerEntryView& card) {
    const bool escapes = TryEscapeJail();
    const JailVisualSettings& faces = m_picker.JailVisualSettings;
    card.Mono().SetFrontImageSprite(escapes ? faces.EscapeJailCardSprite : faces.StayInJailCardSprite);
    card.SetOutcomeSymbol(escapes);
    if (escapes) {
        ChangeState(StateEnum::Winning);
        m_picker.SuccessCardRevealing.Raise();
        return;
    }
    // Settings may allow more picks than there are cards.
    const bool isLastCard = CurrentNumberPicked() == Entries().Count();
    if (isLastCard || CurrentNumberPicked() == m_picker.JailLogicSettings().MaxNumberOfPicks) ChangeState(StateEnum::Losing);
    m_picker.FailCardRevealing.Raise();
    PickedBadCard.RaiseEach("PickedBadCard");
}

bool JailPickerView::TryEscapeJail() {
    if (const auto tutorial = GameAccountService->Account().FixedFTUESequences()) {
        if (const auto settled = tutorial->JailCardPick.TryGetNext()) return *settled;
    }
    const engine::List<float>& chances = m_picker.JailLogicSettings().PickEscapeChances;
    const float percent = CurrentNumberPicked() <= chances.Count() ? chances[CurrentNumberPicked() - 1] : 100;
    return percent >= static_cast<float>(m_picker.GetEngine().Random().Int(1, 101));
}

void JailPickerView::OnCardEnteredRevealedState(presentation::CardPickerEntryView& card) {
    if (CurrentState() == StateEnum::Winning) ChangeState(StateEnum::Win);
    CardPickerView::OnCardEnteredRevealedState(card);
}

}  // namespace world
