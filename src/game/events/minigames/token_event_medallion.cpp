#include "game/events/minigames/token_event_medallion.h"

#include "game/events/minigames/token_event.h"

namespace events {

TokenEventMedallionView::TokenEventMedallionView(CollectingMedallionMono& mono, TokenEvent& event,
                                                 const world::WorldSceneServices& services)
    : CollectingMedallionView(mono, event, services), m_tokenEvent(event), m_ceremonyType(event.MedallionCeremonyType()) {
    event.OnEventCurrencyChanged.Add(this, &TokenEventMedallionView::OnCurrencyChanged);
    event.OnEventTerminated.Add(this, &TokenEventMedallionView::DestroyMedallion);
}

// Looks at the number of tokens in each frame, as those from the shop and from rewards raise no event.
void TokenEventMedallionView::UpdateBadges() {
    const int tokens = m_tokenEvent->GetEventCurrency();
    if (std::exchange(m_shownTokens, tokens) != tokens) ShowBadge(tokens);
}

}  // namespace events
