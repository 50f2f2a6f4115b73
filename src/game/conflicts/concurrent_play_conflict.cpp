#include "game/conflicts/concurrent_play_conflict.h"

#include "game/framework/no_internet_connection_popup.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_stack.h"
#include "rules/account/saving/conflict_monitoring_service.h"

namespace conflicts {

void FSAwaitConcurrentPlayConflictResolutionSync::OnOptionsReadyForUserSelection() { SwapTo<FSConcurrentPlayConflictResolution>(); }

void FSAwaitConcurrentPlayConflictResolutionSync::OnFailure() {
    const std::string state = engine::EnumName(m_services.conflictService->ConflictState());
    foundation::LogUtils::WarningLog("Failed to get conflict resolution options! (State: " + state + ")");
    Leave();
}

void FSConcurrentPlayConflictResolution::OnOptionConfirmed() { SwapTo<FSConcurrentPlayConflictResolutionConfirmation>(); }

void FSConcurrentPlayConflictResolutionConfirmation::OnOptionConfirmed() {
    m_services.conflictService->TryInitiateConflictResolutionConfirmation();
    SwapTo<FSAwaitConcurrentPlayConflictResolution>();
}

// While the player reads that his choice has failed, the monitor goes on, and may have found the conflict anew.
std::optional<bool> FSAwaitConcurrentPlayConflictResolution::HasSucceeded() {
    return m_hasToldOfFailure ? false : FSAwaitConflictResolutionBase::HasSucceeded();
}

// A player whose choice couldn't be applied is told why, unless he is asked anew at once. When he has read it, this function is
// called again, and enters the game.
void FSAwaitConcurrentPlayConflictResolution::OnEnded(bool hasSucceeded) {
    const bool isToldNow = !hasSucceeded && !m_hasToldOfFailure && !m_services.conflictService->ShouldEnterConflictResolutionFlow();
    if (isToldNow) {
        m_hasToldOfFailure = Stack()->Push(NewState<presentation::FSNoInternetConnectionPopup>()).Accepted();
    } else {
        SwapTo<FSReEnterGame>();
    }
}

}  // namespace conflicts
