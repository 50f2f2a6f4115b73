#pragma once

#include <functional>

#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace engine {
class FrameTime;
}

namespace foundation {

// What the player sees while work is done: a still screen, for the game's time stops.
class TimeStopperWorkFacade {
public:
    explicit TimeStopperWorkFacade(engine::FrameTime& time) : m_time(time) {}

    bool Active() const { return m_isActive; }
    void BeginFacade();
    void EndFacade();

private:
    engine::FrameTime& m_time;
    float m_originalTimeScale = 1;
    bool m_isActive = false;
};

// The work that waits for a quiet moment.
class IFacadeWorkController {
public:
    virtual ~IFacadeWorkController() = default;
    virtual bool WorkRequired() const = 0;
    // How many seconds the work would like to have.
    virtual float RequestedTime() const = 0;
    virtual void BeginWork() = 0;
    virtual void UpdateWork() {}
    virtual void EndWork() = 0;
};

// Gives waiting work a short time between two screens, behind a facade. The time ends when no work is left or the
// budget is spent.
class WorkFacadeService : public framework::IService, public framework::IUpdateSubscriber {
public:
    WorkFacadeService(const engine::FrameTime& time, IFacadeWorkController& workController, TimeStopperWorkFacade& facade)
        : m_time(time), m_workController(workController), m_workFacade(facade) {}

    bool IsWorkRequired() const { return m_workController.WorkRequired(); }
    bool Working() const { return m_isWorking; }
    // The seconds that are left of the budget.
    float TimeRemaining() const { return m_timeRemaining; }

    // Whether the facade ends with the work; otherwise it stays until EndFacade.
    void SetAutoReleaseFacade(bool autoRelease) { m_autoReleaseFacade = autoRelease; }
    // For this many seconds more the budget is not counted down.
    void SetFacadeHoldTime(float seconds) { m_facadeHoldTime = seconds; }

    // Puts the facade up and begins. Ignored, with its callback, while work is under way.
    void StartWork(float maxTime, std::function<void()> onWorkComplete);
    void EndWork();
    void EndFacade() { m_workFacade.EndFacade(); }

    void Update() override;

private:
    const engine::FrameTime& m_time;
    IFacadeWorkController& m_workController;
    TimeStopperWorkFacade& m_workFacade;
    std::function<void()> m_onWorkComplete;
    float m_timeRemaining = 0;
    float m_facadeHoldTime = 0;
    bool m_isWorking = false;
    bool m_autoReleaseFacade = false;
};

}  // namespace foundation
