#pragma once

#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/living.h"
#include "kit/framework/services/service.h"

namespace engine {
class IDeviceClock;
}

namespace framework {
class ITimeProvider;
class SignalService;
}  // namespace framework

namespace analytics {

class ISessionModel;

// The player has started the game: for the first time, or again.
struct FirstLaunchSignal {
    const ISessionModel& SessionModel;
};
struct SessionAccountSignal {
    const ISessionModel& SessionModel;
};
// The player has started the game for the first time on that day, counted from the first launch.
struct RetentionSignal {
    int Day;
};

// Counts the player's sessions, and the time in which they really play. All functions need an active account.
class SessionTrackerService : public engine::Living,
                              public framework::IService,
                              public framework::IUpdateSubscriber,
                              public framework::IAppFocusSubscriber {
public:
    SessionTrackerService(ISessionModel& sessionModel, const framework::ITimeProvider& timeProvider, const engine::IDeviceClock& clock,
                          const framework::SignalService& signals)
        : m_sessionModel(sessionModel), m_timeProvider(timeProvider), m_clock(clock), m_signals(signals) {}

    // The next three functions are called in this order when the first level or board of a run is ready.
    void SendSessionSignal();
    bool TrySendRetentionSignal();
    void StartNewSession();
    bool SessionStarted() const { return m_sessionStarted; }

    // Whole days of 24 hours since the first launch; 0 before it.
    int DaysSinceFirstLaunch() const;

    // Keeps the saved duration up to date at all times: after a crash there is no callback that could save it, nor does the app's
    // end save anything in mid-turn.
    void Update() override;
    void AppGainedFocus() override;
    void AppLostFocus() override;

private:
    int SecondsInFocus() const;

    ISessionModel& m_sessionModel;
    const framework::ITimeProvider& m_timeProvider;
    const engine::IDeviceClock& m_clock;
    const framework::SignalService& m_signals;
    bool m_sessionStarted = false;
    // When this run last gained the focus; none while it has none. The account's session start won't do: it may be another
    // device's, and the trusted time may be corrected at any moment.
    std::optional<engine::TimeSpan> m_uptimeAtFocus;
    int m_secondsInFocus = 0;  // up to the last loss of focus
};

}  // namespace analytics
