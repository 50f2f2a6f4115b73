#include "game/world/flow/level_entry_route.h"

#include "game/events/end_of_content/end_of_content_popups.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/match_scene/popups/level_entry_popup.h"
#include "game/world/flow/small_popups.h"
#include "rules/account/progress/end_of_content_service.h"
#include "services/settings/connectivity_service.h"

namespace world {

void FSGoingToLevelEntryFlow::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    Stack()->Swap(Destination());
}

framework::FlowState& FSGoingToLevelEntryFlow::Destination() {
    const account::EndOfContentService& endOfContent = *m_services.endOfContentService;
    const bool hasJoined = endOfContent.HasEndOfContentEvent() && endOfContent.IsPlayerParticipatingInEndOfContent();
    // A player who has joined an event plays its stages to the end and sees his place, also when there are new levels meanwhile.
    if (!hasJoined && !endOfContent.IsInEndOfContent()) return NewState<match_scene::FSLevelEntryPopup>();
    if (const auto popup = events::TryCreateDueEndOfContentPopup(m_services)) return *popup;
    if (endOfContent.TryGetPlayableEvent()) return NewState<match_scene::FSLevelEntryPopup>();

    const bool isWaiting = endOfContent.IsEventOnItsWay() || endOfContent.IsPlayerParticipatingInEndOfContent();
    if (isWaiting && !m_services.connectivityService->ConnectivityService().ConnectionStatus())
        return NewState<presentation::FSNoInternetConnectionPopup>();
    auto& completed = NewState<FSLevelsContentCompleted>();
    if (isWaiting) {
        const bool isWaitingForRanks = static_cast<bool>(endOfContent.TryGetActiveEndOfContentEvent());
        completed.SetViewConfig(isWaitingForRanks ? ContentCompletedViewConfig{"Info[Event_Over]", "Info[WaitingForResults]"}
                                                  : ContentCompletedViewConfig{"Header[EventLoading_Popup]", "Info[EventLoading_Popup]"});
    }
    return completed;
}

}  // namespace world
