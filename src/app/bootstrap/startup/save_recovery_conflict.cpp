#include "app/bootstrap/startup/save_recovery_conflict.h"

#include "app/bootstrap/startup/startup_states.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/account/saving/conflict_options.h"
#include "rules/account/saving/player_state_service.h"

namespace bootstrap {

void FSAwaitSaveRecoveryConflictResolutionSync::OnOptionsReadyForUserSelection() {
    account::GameAccountConflictOptions& options = *m_flow.options;
    if (!options.Local().ClientSaveTagsMatch(options.Remote())) return GoOnWith<FSSaveRecoveryConflictResolution>();

    // Equal tags mean that the save had reached the backend, and only the answer was lost. There is no conflict: the device's copy
    // is kept, as the backend's may lack the inventory.
    options.SelectOption(options.Local());
    m_services.conflictService->TryInitiateConflictResolutionConfirmation();
    GoOnWith<FSAwaitSaveRecoveryConflictResolution>();
}

void FSAwaitSaveRecoveryConflictResolutionSync::OnNoConflictOrAutoResolvedConflict() {
    m_startupServices.playerStateService->ClearPendingClientSaveTag();
    GoOnWith<FSSaveRecoveryReload>();
}

void FSAwaitSaveRecoveryConflictResolutionSync::OnFailure() {
    const std::string state = engine::EnumName(m_services.conflictService->ConflictState());
    foundation::LogUtils::WarningLog("Abandoning Save Recovery with unexpected Conflict Service state  (State: " + state + ")");
    SwapTo(NextStateAfterSaveRecovery(m_startupServices));
}

void FSSaveRecoveryConflictResolution::OnOptionConfirmed() { GoOnWith<FSSaveRecoveryConflictResolutionConfirmation>(); }

void FSSaveRecoveryConflictResolutionConfirmation::OnOptionConfirmed() {
    m_services.conflictService->TryInitiateConflictResolutionConfirmation();
    GoOnWith<FSAwaitSaveRecoveryConflictResolution>();
}

void FSAwaitSaveRecoveryConflictResolution::OnEnded(bool hasSucceeded) {
    if (hasSucceeded) m_startupServices.playerStateService->ClearPendingClientSaveTag();
    GoOnWith<FSSaveRecoveryReload>();
}

void FSSaveRecoveryReload::OnReloaded() { SwapTo(NextStateAfterSaveRecovery(m_startupServices)); }

}  // namespace bootstrap
