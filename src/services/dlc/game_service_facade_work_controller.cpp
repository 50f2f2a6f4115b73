#include "services/dlc/game_service_facade_work_controller.h"

#include "services/dlc/idlc_service.h"
#include "services/dlc/performance_contexts.h"

namespace dlc {

bool GameServiceFacadeWorkController::WorkRequired() const {
    return (m_hitchTracking && !m_hitchTracking->PendingPerformanceEventContext().empty()) ||
           !m_dlcService.GetAllDLCFileIdsForState(DLCFile::FSMState::ReadyToInstall).empty();
}

void GameServiceFacadeWorkController::BeginWork() {
    if (m_hitchTracking) {
        m_hitchTracking->AddExempter(this);
        m_hitchTracking->OnMatchSessionTrackingCompleted();
        m_hitchTracking->TrySendPerformanceEventSignal();
    }
    m_performanceContexts.SetStandardContext();
}

void GameServiceFacadeWorkController::EndWork() {
    if (m_hitchTracking) m_hitchTracking->RemoveExempter(this);
    m_performanceContexts.SetHighPerformanceContext();
}

}  // namespace dlc
