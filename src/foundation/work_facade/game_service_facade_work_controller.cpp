#include "foundation/work_facade/game_service_facade_work_controller.h"

namespace foundation {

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
