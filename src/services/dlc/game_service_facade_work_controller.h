#pragma once

#include <string>

#include "engine/base/ref.h"
#include "kit/foundation/work_facade/work_facade_service.h"

namespace dlc {
class IDLCService;
}

namespace dlc {

class GamePerformanceContextService;

// Watches for frames that take too long, and reports them after a level.
class IHitchTracking {
public:
    virtual ~IHitchTracking() = default;
    // Long frames aren't counted as long as anybody is registered as an exempter.
    virtual void AddExempter(const void* exempter) = 0;
    virtual void RemoveExempter(const void* exempter) = 0;
    virtual void OnMatchSessionTrackingCompleted() = 0;
    // The context of the performance report that waits to be sent; empty when none waits.
    virtual const std::string& PendingPerformanceEventContext() const = 0;
    virtual void TrySendPerformanceEventSignal() = 0;
};

// Does what waits for the end of a level: installing downloaded content, and the report on the level's frames.
class GameServiceFacadeWorkController : public foundation::IFacadeWorkController {
public:
    GameServiceFacadeWorkController(IDLCService& dlcService, GamePerformanceContextService& performanceContexts,
                                    engine::Maybe<IHitchTracking> hitchTracking)
        : m_dlcService(dlcService), m_performanceContexts(performanceContexts), m_hitchTracking(hitchTracking) {}

    bool WorkRequired() const override;
    float RequestedTime() const override { return 2; }
    void BeginWork() override;
    void EndWork() override;

private:
    IDLCService& m_dlcService;
    GamePerformanceContextService& m_performanceContexts;
    const engine::Maybe<IHitchTracking> m_hitchTracking;
};

}  // namespace dlc
