#include "game/world/flow/level_entry_route.h"

#include "game/events/end_of_content/end_of_content_popups.h"
#include "game/match_scene/levels/level_parameter_providers.h"
#include "game/match_scene/popups/level_entry_popup.h"
#include "game/world/flow/small_popups.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace world {

void FSGoingToLevelEntryFlow::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    Stack()->Swap(Destination());
}

framework::FlowState& FSGoingToLevelEntryFlow::Destination() {
    const account::EndOfContentService& endOfContent = *m_services.endOfContentService;
    const auto* const provider = m_services.matchGameManagerService->CurrentLevelParameterProvider().Get();
    const bool hasStages = dynamic_cast<const match_scene::EndOfContentLevelParameterProvider*>(provider) != nullptr;
    const bool isConcluding = endOfContent.TryGetEndingEndOfContentEvent() && endOfContent.IsPlayerParticipatingInEndOfContent();
    // Who has joined an event plays its stages to the end and sees his place, also when there are new levels meanwhile.
    if (!hasStages && !isConcluding && !endOfContent.IsInEndOfContent()) return NewState<match_scene::FSLevelEntryPopup>();
    if (const auto popup = events::TryCreateDueEndOfContentPopup(m_services)) return *popup;

    // An event whose time is up stays active until it knows the final ranks.
    const auto event = endOfContent.TryGetActiveEndOfContentEvent();
    const bool isWaitingForRanks = event && event->IsEndTimeReached();
    if (hasStages && event && !isWaitingForRanks) return NewState<match_scene::FSLevelEntryPopup>();

    auto& completed = NewState<FSLevelsContentCompleted>();
    if (endOfContent.IsEventOnItsWay() || endOfContent.IsPlayerParticipatingInEndOfContent()) {
        completed.SetViewConfig(isWaitingForRanks ? ContentCompletedViewConfig{"Info[Event_Over]", "Info[WaitingForResults]"}
                                                  : ContentCompletedViewConfig{"Header[EventLoading_Popup]", "Info[EventLoading_Popup]"});
    }
    return completed;
}

}  // namespace world
