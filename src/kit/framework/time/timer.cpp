/*
 * Derives a timer's whole state from four stored values and the current time, so there is no state
 * to keep in step. Zero ticks in the start or the pause time mean that there is none, and the
 * changing methods work by writing or clearing these values.
 */
#include "kit/framework/time/timer.h"

namespace framework {

using engine::DateTime;
using engine::TimeSpan;

TimeSpan TimerBase::TimeElapsed() const {
    if (!Started()) return {};
    // A pause freezes the reading at its beginning. Started at 10:00:00 and paused from 10:00:30
    // to 10:00:50, a timer has 40 seconds elapsed at 10:01:00. If the time is corrected to before
    // the start, the result is zero.
    return std::max((Paused() ? PausedSince() : Now()) - StartTime() - TimePaused(), TimeSpan());
}

DateTime TimerBase::ExpiryTime() const {
    if (!Started() || Paused()) return {};
    return StartTime() + TimePaused() + Duration();
}

bool TimerBase::SetDuration(TimeSpan duration) {
    if (duration == Duration()) return false;
    StoreDuration(duration);
    return true;
}

bool TimerBase::Start() {
    StoreStartTime(Now());
    return true;
}

bool TimerBase::Pause() {
    if (!Started() || Paused()) return false;
    StorePausedSince(Now());
    return true;
}

bool TimerBase::Resume() {
    if (!Started() || !Paused()) return false;
    // The pause is added to the total before its beginning is cleared, because the sum reads
    // PausedSince.
    StoreTimePaused(TimePaused() + (Now() - PausedSince()));
    StorePausedSince({});
    return true;
}

void TimerBase::Reset() {
    StoreStartTime({});
    StorePausedSince({});
    StoreTimePaused({});
}

std::string TimerBase::DebugString() const {
    std::string text = "Name: " + Name();
    text += Started() ? "  Started " + StartTime().ToText() : "  Not Started ";
    const std::string progress = "  Elapsed " + TimeElapsed().ToText() + "  Remaining " + TimeRemaining().ToText();
    if (Running()) {
        text += "  Ending " + ExpiryTime().ToText() + progress;
    } else if (Expired()) {
        text += "  Ended " + ExpiryTime().ToText();
    } else if (Paused()) {
        text += "  Paused " + PausedSince().ToText() + progress;
    }
    text += "  Duration " + Duration().ToText();
    if (Started() && TimePaused().ticks != 0) text += "  Paused for " + TimePaused().ToText();
    return text;
}

void TimerUtils::InitializeOrExtendTimer(ITimer& timer, TimeSpan duration) {
    if (timer.Running() || timer.Paused()) {
        // Extending a 60-second timer by 30 after 40 seconds makes the duration 90 and leaves 50.
        timer.SetDuration(timer.Duration() + duration);
    } else {
        timer.SetDuration(duration);
        timer.Start();
    }
}

}  // namespace framework
