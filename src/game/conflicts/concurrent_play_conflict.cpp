#include "game/conflicts/concurrent_play_conflict.h"

#include "kit/foundation/log_utils.h"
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

}  // namespace conflicts
