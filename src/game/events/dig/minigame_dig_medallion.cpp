/*
 * Links the dig event's medallion to its main popup. The view's constructor hands the event to the
 * button, and a tap then asks the button's input for the next flow state, which is the main popup
 * as long as the event may show its medallion. Token counts go the other way, from the event
 * through the view to the badge.
 */
#include "game/events/dig/minigame_dig_medallion.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/events/dig/minigame_dig_popups.h"

namespace events {

static const engine::Registered<FIMinigameDigMedallion> s_digMedallionInput;
static const engine::Registered<MinigameDigMedallionMono> s_digMedallion;

engine::Maybe<framework::FlowState> FIMinigameDigMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    // Event stays empty until the view's constructor has set it, and an empty result opens
    // nothing.
    if (!Event || !Event->CanShowMedallion()) return {};
    return services.life->New<FSMinigameDigMainPopup>(services, *Event);
}

void MinigameDigMedallionMono::Describe(engine::Fields& f) {
    CollectingMedallionMono::Describe(f);
    f("Button", Button)("CoverRemovableNotification", m_coverRemovableNotification);
    f("CoverRemovableNotificationLabel", m_coverRemovableNotificationLabel);
    f("MaxNumberAmountToShowInNotificationPip", m_maxNumberAmountToShowInNotificationPip);
}

// With a maximum of 9, a count of 9 shows "9" and 10 shows "9+"; at 0 the badge is hidden.
void MinigameDigMedallionMono::SetCoverNotification(int currency) {
    const int most = m_maxNumberAmountToShowInNotificationPip;
    m_coverRemovableNotification->SetActive(currency > 0);
    m_coverRemovableNotificationLabel->SetText(currency > most ? fmt::format("{}+", most) : std::to_string(currency));
}

MinigameDigMedallionView::MinigameDigMedallionView(MinigameDigMedallionMono& mono, MinigameDigEvent& event,
                                                   const world::WorldSceneServices& services)
    : TokenEventMedallionView(mono, event, services), m_digMono(mono) {
    m_timeExpiredLocaKey = "Prompt[Open]";
    mono.Button->Event = event;
    mono.GoToState("In");
    // Shows the tokens already held when the medallion appears. It goes through m_digMono, which
    // the initialiser list has set by now.
    ShowBadge(event.GetEventCurrency());
}

}  // namespace events
