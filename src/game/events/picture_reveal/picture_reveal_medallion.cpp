/*
 * Connects the medallion with the event: a tap opens the introduction or the main popup, and a
 * badge appears when the tokens will do for a cover. The view gives the event to the button, and
 * both the tap and the badge read it from there.
 */
#include "game/events/picture_reveal/picture_reveal_medallion.h"

#include "engine/data/fields.h"
#include "game/events/picture_reveal/picture_reveal_popups.h"

namespace events {

static const engine::Registered<FIPictureRevealMedallion> s_pictureRevealMedallionInput;
static const engine::Registered<PictureRevealEventMedallionMono> s_pictureRevealMedallion;

engine::Maybe<framework::FlowState> FIPictureRevealMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    // Without an event the tap opens nothing.
    if (!Event) return {};
    if (Event->CanShowStartPopup()) return services.life->New<FSPictureRevealStartPopup>(services, *Event);
    return services.life->New<FSPictureRevealMainPopup>(services, *Event);
}

void PictureRevealEventMedallionMono::Describe(engine::Fields& f) {
    CollectingMedallionMono::Describe(f);
    f("Button", Button)("CoverRemovableNotification", m_coverRemovableNotification);
}

void PictureRevealEventMedallionMono::SetCoverNotification(bool isVisible) { m_coverRemovableNotification->SetActive(isVisible); }

PictureRevealEventMedallionView::PictureRevealEventMedallionView(PictureRevealEventMedallionMono& mono, PictureRevealEvent& event,
                                                                 const world::WorldSceneServices& services)
    : TokenEventMedallionView(mono, event, services), m_pictureMono(mono) {
    // Must precede ShowBadge, which reaches the event through the button.
    mono.Button->Event = event;
    ShowBadge(event.GetEventCurrency());
}

// Ignores the number passed in, since it doesn't settle the matter: 5 tokens are no use if the
// cheapest remaining cover costs 6.
void PictureRevealEventMedallionView::ShowBadge(int) {
    const bool canReveal = m_pictureMono->Button->Event->PictureRevealModule().CanAnyCoverBeRevealedForCurrentPicture();
    m_pictureMono->SetCoverNotification(canReveal);
    m_timeExpiredLocaKey = canReveal ? "Prompt[LastChance]" : k_eventEndedLocaKey;
}

}  // namespace events
