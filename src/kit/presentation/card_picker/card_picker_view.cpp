#include "kit/presentation/card_picker/card_picker_view.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/presentation/card_picker/card_picker_mono.h"

namespace presentation {

static const engine::Registered<CardPickerEntryView> s_cardPickerEntryView;

CardPickerEntryView::CardPickerEntryView(CardPickerEntryMono& mono) : m_mono(mono) { Init(); }

void CardPickerEntryView::Describe(engine::Fields& f) { f("Mono", m_mono); }

void CardPickerEntryView::Init() {
    if (const auto animation = m_mono->Animation()) m_animationHandler = std::make_unique<AnimationHandler>(*animation);
    m_mono->CardPickedEvent.Remove(this, &CardPickerEntryView::Reveal);
    m_mono->CardPickedEvent.Add(this, &CardPickerEntryView::Reveal);
    ChangeState(StateEnum::Normal);
}

void CardPickerEntryView::ChangeState(StateEnum state) {
    if (state == m_currentState) return;
    StateChanging.Raise(*this, state);
    m_couldNotTurn = false;
    if (state == StateEnum::Revealing) OnStateChangingToRevealingState();
    if (state == StateEnum::Normal) {
        if (m_animationHandler) m_animationHandler->Abort();
        m_mono->ResetAnimation(m_mono->RevealAnimationName());
    }
    m_currentState = state;
    m_mono->IsFaceDown = state == StateEnum::Normal;
    StateChanged.Raise(*this);
    if (m_currentState == StateEnum::Revealing && (!m_mono->HasAnimator() || m_couldNotTurn)) ChangeState(StateEnum::Revealed);
}

void CardPickerEntryView::OnStateChangingToRevealingState() {
    if (!m_animationHandler) return;
    m_animationHandler->SetAnimationState(m_mono->RevealAnimationName()).SetCompleteCallback([this] { OnRevealCompleted(); });
    m_animationHandler->PlayAsync();
}

// Called when the card has turned over. Without a clip that can play, that is already while the animation is being started, before
// the state has become Revealing.
void CardPickerEntryView::OnRevealCompleted() {
    m_couldNotTurn = m_currentState != StateEnum::Revealing;
    if (!m_couldNotTurn) ChangeState(StateEnum::Revealed);
}

void CardPickerEntryView::Reveal() {
    if (m_currentState == StateEnum::Normal) ChangeState(StateEnum::Revealing);
}

void CardPickerEntryView::RevealImmediate() {
    if (m_animationHandler) m_animationHandler->Abort();
    m_mono->SkipRevealAnimation();
    ChangeState(StateEnum::Revealed);
}

CardPickerView::CardPickerView(CardPickerMono& mono, const EntryList& entries) : m_mono(mono) { SetEntries(entries); }

void CardPickerView::SetEntries(const EntryList& entries) {
    m_entries = entries;
    for (CardPickerEntryView* card : m_entries) {
        card->Init();
        card->StateChanging.Add(this, &CardPickerView::OnCardChanging);
        card->StateChanged.Add(this, &CardPickerView::OnCardChanged);
    }
}

void CardPickerView::ChangeState(StateEnum state, bool force) {
    if (state == m_currentState && !force) return;
    m_currentState = state;
    switch (state) {
        case StateEnum::Normal:
            for (CardPickerEntryView* card : m_entries) card->Reset();
            m_currentNumberPicked = 0;
            m_mono.SetInteractability(true);
            break;
        case StateEnum::Winning:
        case StateEnum::Losing: m_mono.SetInteractability(false); break;
        case StateEnum::Lost: OnEnterLostState(); break;
        case StateEnum::Win: break;
    }
    OnStateChanged(state);
}

void CardPickerView::RevealAll() {
    for (CardPickerEntryView* card : m_entries) card->Reveal();
}

bool CardPickerView::IsRevealing() const {
    return std::any_of(m_entries.begin(), m_entries.end(),
                       [](const CardPickerEntryView* card) { return card->CurrentState() == CardPickerEntryView::StateEnum::Revealing; });
}

bool CardPickerView::IsRevealed(int index) const {
    return m_entries[static_cast<std::size_t>(index)]->CurrentState() == CardPickerEntryView::StateEnum::Revealed;
}

void CardPickerView::OnCardChanging(CardPickerEntryView& card, CardPickerEntryView::StateEnum state) {
    if (state == CardPickerEntryView::StateEnum::Revealing) OnCardEnteringRevealingState(card);
}

void CardPickerView::OnCardChanged(CardPickerEntryView& card) {
    if (card.CurrentState() == CardPickerEntryView::StateEnum::Revealing) OnCardEnteredRevealingState(card);
    if (card.CurrentState() == CardPickerEntryView::StateEnum::Revealed) OnCardEnteredRevealedState(card);
}

void CardPickerView::OnCardEnteringRevealingState(CardPickerEntryView&) { ++m_currentNumberPicked; }

void CardPickerView::OnCardEnteredRevealedState(CardPickerEntryView&) {
    if (m_currentState == StateEnum::Losing && !IsRevealing()) ChangeState(StateEnum::Lost);
}

}  // namespace presentation
