#include "foundation/work_facade/game_service_facade_work_controller.h"

#include "dlc/idlc_service.h"

namespace foundation {

bool GameServiceFacadeWorkController::WorkRequired() const {
    return !m_hitchTracking.PendingPerformanceEventContext().empty() ||
           !m_dlcService.GetAllDLCFileIdsForState(dlc::DLCFile::FSMState::ReadyToInstall).empty();
}

void GameServiceFacadeWorkController::BeginWork() {
    m_hitchTracking.AddExempter(this);
    m_hitchTracking.OnMatchSessionTrackingCompleted();
    m_hitchTracking.TrySendPerformanceEventSignal();
    m_performanceContexts.SetStandardContext();
}

void GameServiceFacadeWorkController::EndWork() {
    m_hitchTracking.RemoveExempter(this);
    m_performanceContexts.SetHighPerformanceContext();
}

}  // namespace foundation
