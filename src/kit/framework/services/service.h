#pragma once

#include "engine/base/date_time.h"

namespace framework {

// What a ServiceManager keeps: one of the objects that run the game behind its screens. A service that wants to be
// called implements one of the subscriber interfaces beside this one.
class IService {
public:
    virtual ~IService() = default;
};

// Called once a frame.
class IUpdateSubscriber {
public:
    virtual ~IUpdateSubscriber() = default;
    virtual void Update() = 0;
};

// Called once a fixed step.
class IFixedUpdateSubscriber {
public:
    virtual ~IFixedUpdateSubscriber() = default;
    virtual void FixedUpdate() = 0;
};

// Called once a frame, when everything has been updated.
class ILateUpdateSubscriber {
public:
    virtual ~ILateUpdateSubscriber() = default;
    virtual void LateUpdate() = 0;
};

// Called once a frame, when all late updates are done.
class IVeryLateUpdateSubscriber {
public:
    virtual ~IVeryLateUpdateSubscriber() = default;
    virtual void VeryLateUpdate() = 0;
};

class IAppPauseSubscriber {
public:
    virtual ~IAppPauseSubscriber() = default;
    virtual void AppPaused() = 0;
    virtual void AppResumed() = 0;
};

class IAppFocusSubscriber {
public:
    virtual ~IAppFocusSubscriber() = default;
    virtual void AppLostFocus() = 0;
    virtual void AppGainedFocus() = 0;
};

class IAppQuitSubscriber {
public:
    virtual ~IAppQuitSubscriber() = default;
    virtual void AppQuit() = 0;
};

// Called when its time has come, by the device's clock. Only the two precisions below put a service on a schedule.
class IScheduledUpdateSubscriber {
public:
    virtual ~IScheduledUpdateSubscriber() = default;
    virtual void ScheduledUpdate(engine::DateTime now) = 0;
    // The time of the next call, read when the service is added and after each call.
    virtual engine::DateTime NextScheduledUpdateTime() const = 0;
};

// A service whose time is looked at in the first frame of each second.
class ISecondPrecisionScheduledUpdateSubscriber : public IScheduledUpdateSubscriber {};

// A service whose time is looked at in the first frame of each minute.
class IMinutePrecisionScheduledUpdateSubscriber : public IScheduledUpdateSubscriber {};

}  // namespace framework
