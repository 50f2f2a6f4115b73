/*
 * Adds up the stretches of active time between readings of the monotonic clock and keeps the
 * result in the preferences. Finished stretches are in m_countedSeconds; m_runningSince marks the
 * start of the open one and is empty while no time counts. Start has to come before End, which
 * otherwise saves nothing.
 */
#include "kit/framework/time/net_active_time.h"

#include "engine/app/device_clock.h"
#include "engine/app/preferences.h"

namespace framework {

static constexpr const char* k_netActiveTimeKey = "NetActiveStartupTime";

void NetActiveTimeSinceStartupSave::Save(double seconds) { m_preferences.Set(k_netActiveTimeKey, seconds); }

float NetActiveTimeSinceStartupSave::NetActiveTimeSinceStartupSeconds() const { return m_preferences.GetFloat(k_netActiveTimeKey); }

void NetActiveTimeSinceStartupProvider::Start(double startOffset) {
    m_countedSeconds = startOffset;
    m_runningSince = m_clock.MonotonicTicks();
    m_isMeasuring = true;
}

void NetActiveTimeSinceStartupProvider::Pause() {
    // The open stretch is counted before its start is dropped, or it would be lost. A nested pause
    // finds none open and adds nothing.
    m_countedSeconds = NetActiveTimeSinceStartupSeconds();
    m_runningSince.reset();
    ++m_numberOfActivePauses;
}

void NetActiveTimeSinceStartupProvider::Unpause() {
    // After two pauses the first call leaves the count at 1 and time still stands; the second
    // brings it to 0 and opens a new stretch.
    if (--m_numberOfActivePauses <= 0 && m_isMeasuring && !m_runningSince) m_runningSince = m_clock.MonotonicTicks();
}

void NetActiveTimeSinceStartupProvider::End() {
    // Called again when a player begins anew during the run, which is no start of the game.
    if (!std::exchange(m_isMeasuring, false)) return;
    m_countedSeconds = NetActiveTimeSinceStartupSeconds();
    m_runningSince.reset();
    m_save.Save(m_countedSeconds);
}

double NetActiveTimeSinceStartupProvider::NetActiveTimeSinceStartupSeconds() const {
    if (!m_runningSince) return m_countedSeconds;
    return m_countedSeconds + engine::TimeSpan{m_clock.MonotonicTicks() - *m_runningSince}.TotalSeconds();
}

}  // namespace framework
