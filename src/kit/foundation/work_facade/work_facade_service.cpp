#include "kit/foundation/work_facade/work_facade_service.h"

#include "engine/app/frame_time.h"

namespace foundation {

void WorkFacadeService::StartWork(float maxTime, std::function<void()> onWorkComplete) {
    if (m_isWorking) return;
    m_onWorkComplete = std::move(onWorkComplete);
    m_timeRemaining = std::min(m_workController.RequestedTime(), maxTime);
    m_isWorking = true;
    m_workFacade.BeginFacade();
    // An error in the work is caught, so that the facade comes down again and the game goes on.
    engine::Guarded(typeid(m_workController), [this] { m_workController.BeginWork(); });
}

void WorkFacadeService::Update() {
    if (!m_isWorking) return;
    m_workController.UpdateWork();
    // Counts in unscaled time, as the facade may have stopped the game's time.
    float& counted = m_facadeHoldTime > 0 ? m_facadeHoldTime : m_timeRemaining;
    const bool isHeld = m_facadeHoldTime > 0;
    counted -= m_time.UnscaledDelta();
    if (IsWorkRequired() && (isHeld || m_timeRemaining > 0)) return;
    EndWork();
}

void WorkFacadeService::EndWork() {
    if (!m_isWorking) return;
    engine::Guarded(typeid(m_workController), [this] { m_workController.EndWork(); });
    if (m_autoReleaseFacade) EndFacade();
    m_isWorking = false;
    if (const auto onWorkComplete = std::exchange(m_onWorkComplete, nullptr)) onWorkComplete();
}

void TimeStopperWorkFacade::BeginFacade() {
    if (m_isActive) return;
    m_originalTimeScale = m_time.Scale();
    m_time.SetScale(0);
    m_isActive = true;
}

void TimeStopperWorkFacade::EndFacade() {
    if (!m_isActive) return;
    m_time.SetScale(m_originalTimeScale);
    m_isActive = false;
}

}  // namespace foundation
