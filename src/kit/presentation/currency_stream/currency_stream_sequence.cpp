#include "kit/presentation/currency_stream/currency_stream_sequence.h"

namespace presentation {

using States = CurrencyStreamFSM::States;

void CurrencyStreamSequence::AddCurrency(CurrencyStreamController& icon) {
    icon.ReachedDestination.Add(this, &CurrencyStreamSequence::OnChildStreamReachedDestination);
    m_childStreams.Add(&icon);
    ++m_travellingStreams;
}

void CurrencyStreamSequence::OnChildStreamReachedDestination() {
    --m_travellingStreams;
    ChildStreamReachedDestination.Raise();
    if (m_travellingStreams <= 0) AllChildStreamsReachedDestination.Raise();
}

// A listener may stop the whole sequence at any time.
void CurrencyStreamSequence::Update(float seconds) {
    const bool wasActive = IsActive();
    const auto icons = m_childStreams;
    for (CurrencyStreamController* icon : icons) {
        if (!m_childStreams.Contains(icon)) continue;
        icon->Update(seconds);
        if (!icon->FSM().IsInState(States::Inactive)) continue;
        ChildStreamFinished.Raise();
        if (m_childStreams.Remove(icon)) ReturnIcon(*icon);
    }
    if (wasActive && !IsActive()) AllStreamsFinished.Raise();
}

void CurrencyStreamSequence::ReturnIcon(CurrencyStreamController& icon) {
    icon.ReachedDestination.Remove(this, &CurrencyStreamSequence::OnChildStreamReachedDestination);
    icon.ReturnToPool();
}

int CurrencyStreamSequence::GetNumberPendingStreams() const {
    return static_cast<int>(std::count_if(m_childStreams.begin(), m_childStreams.end(),
                                          [](const auto* icon) { return icon->FSM().IsInState(States::Activating); }));
}

void CurrencyStreamSequence::SetSprite(const std::shared_ptr<engine::Sprite>& sprite, int tag) {
    for (CurrencyStreamController* icon : m_childStreams) icon->Model().SetSprite(sprite, tag);
}

void CurrencyStreamSequence::DerivedOnPooledItemReset() {
    for (auto* event : {&AllStreamsFinished, &ChildStreamFinished, &ChildStreamReachedDestination, &AllChildStreamsReachedDestination}) {
        event->Clear();
    }
    for (CurrencyStreamController* icon : std::exchange(m_childStreams, {})) ReturnIcon(*icon);
    m_travellingStreams = 0;
}

}  // namespace presentation
