/*
 * Checks countdown timers, a polled timer service, a wall clock and per-channel time scaling
 * against clocks that the tests move by hand, so expected times can be exact. FakeTime supplies
 * the current moment, TestTimer keeps what TimerBase asks it to store, and MonitoredTimer wraps
 * such a timer and raises an event when it runs out. Nothing fires by itself when time moves: a
 * test advances the clock and then calls Update on the service, and that call reports what has
 * become due. The wall clock test uses two separate clocks, one for trusted time and one for the
 * device.
 */
#include <gmock/gmock.h>

#include "fake_clock.h"
#include "kit/framework/time/monitored_timer.h"
#include "kit/framework/time/time_augmentation.h"
#include "kit/framework/time/wall_clock.h"
#include "log_lines.h"

using namespace framework;
using engine::DateTime;
using engine::TimeSpan;

namespace {

class FakeTime : public ITimeProvider {
public:
    DateTime UtcNow() const override { return now; }
    void Advance(double seconds) { now = now + TimeSpan::Seconds(seconds); }
    DateTime now = DateTime::Utc(2026, 1, 1);
};

// Supplies the storage that TimerBase leaves to its subclasses, here plain members, so the tests
// exercise the arithmetic of the base class alone. Each getter must return what the matching Store
// method last received.
class TestTimer : public TimerBase {
public:
    using TimerBase::TimerBase;
    DateTime StartTime() const override { return m_start; }
    TimeSpan Duration() const override { return m_duration; }
    DateTime PausedSince() const override { return m_pausedSince; }
    TimeSpan TimePaused() const override { return m_paused; }

protected:
    void StoreStartTime(DateTime time) override { m_start = time; }
    void StoreDuration(TimeSpan duration) override { m_duration = duration; }
    void StorePausedSince(DateTime time) override { m_pausedSince = time; }
    void StoreTimePaused(TimeSpan paused) override { m_paused = paused; }

private:
    DateTime m_start, m_pausedSince;
    TimeSpan m_duration, m_paused;
};

TEST(TimerTest, PauseMovesTheExpiry) {
    FakeTime time;
    const DateTime begin = time.now;
    TestTimer timer("Boost", time);
    timer.SetDuration(TimeSpan::Seconds(100));
    // A timer that has not started cannot be paused, and its remaining time is still the full
    // duration.
    EXPECT_FALSE(timer.Pause());
    EXPECT_EQ(timer.TimeRemaining(), TimeSpan::Seconds(100));
    timer.Start();
    time.Advance(10);
    EXPECT_TRUE(timer.Pause());
    EXPECT_FALSE(timer.Pause());
    time.Advance(20);
    // Of the 30 seconds since the start, 20 fell into the pause, so 10 have elapsed. While paused
    // there is no known expiry, which a default DateTime stands for.
    EXPECT_EQ(timer.TimeElapsed(), TimeSpan::Seconds(10));
    EXPECT_EQ(timer.ExpiryTime(), DateTime());
    EXPECT_TRUE(timer.Resume());
    time.Advance(10);
    // The timer ran 10 seconds before the pause and 10 after it, so 100 - 20 = 80 remain. The 20
    // paused seconds move the expiry from begin + 100 to begin + 120.
    EXPECT_EQ(timer.TimeRemaining(), TimeSpan::Seconds(80));
    EXPECT_EQ(timer.ExpiryTime(), begin + TimeSpan::Seconds(120));
    // The clock stands at begin + 40, so this lands exactly on the expiry, and that moment already
    // counts as expired.
    time.Advance(80);
    EXPECT_TRUE(timer.Expired());

    // An expired timer starts afresh from now with 30 seconds. The second call finds it running
    // and lengthens it instead, to 30 + 30 = 60.
    TimerUtils::InitializeOrExtendTimer(timer, TimeSpan::Seconds(30));
    EXPECT_EQ(timer.StartTime(), time.now);
    TimerUtils::InitializeOrExtendTimer(timer, TimeSpan::Seconds(30));
    EXPECT_EQ(timer.Duration(), TimeSpan::Seconds(60));
}

TEST(TimerTest, ServiceReportsEachExpiryOnceInOrder) {
    struct Listener : engine::Living {
        void On(MonitoredTimer& timer) { expired += timer.Name(); }
        std::string expired;
    } listener;
    LogLines log;
    FakeTime time;
    TestTimer timers[] = {{"A", time}, {"B", time}, {"C", time}};
    MonitoredTimer a(timers[0]), b(timers[1]), c(timers[2]);
    TimerMonitoringService service;
    // A, B and C get 30, 20 and 10 seconds, so they run out in the reverse of the order in which
    // they are added.
    double seconds = 30;
    for (MonitoredTimer* timer : {&a, &b, &c}) {
        timer->SetDuration(TimeSpan::Seconds(seconds));
        timer->TimerExpiredEvent.Add(&listener, &Listener::On);
        service.AddTimer(*timer);
        timer->Start();
        seconds -= 10;
    }
    EXPECT_THROW(service.AddTimer(a), engine::Error);
    service.Update();
    EXPECT_EQ(listener.expired, "");
    // B stops with its full 20 seconds left. After 30 seconds C and A are both due in one Update,
    // which must report them by expiry time and not by order of adding; the second Update must add
    // nothing.
    b.Pause();
    time.Advance(30);
    service.Update();
    service.Update();
    EXPECT_EQ(listener.expired, "CA");
    b.Resume();
    time.Advance(20);
    service.Update();
    EXPECT_EQ(listener.expired, "CAB");
    // A timer stays registered after it has expired, so the first removal succeeds and the second
    // one throws.
    service.RemoveTimer(a);
    EXPECT_THROW(service.RemoveTimer(a), engine::Error);
}

TEST(TimerTest, ATimerThatItsListenerStartsAgainReportsAgain) {
    struct Listener : engine::Living {
        void On(MonitoredTimer& timer) {
            ++expiries;
            // Restarts the timer from inside its own expiry event, while the service is still in
            // Update. The service must treat that as a new run and report it again, once for each
            // of the three rounds.
            timer.Start();
        }
        int expiries = 0;
    } listener;
    FakeTime time;
    TestTimer inner("A", time);
    MonitoredTimer timer(inner);
    TimerMonitoringService service;
    timer.SetDuration(TimeSpan::Seconds(10));
    timer.TimerExpiredEvent.Add(&listener, &Listener::On);
    service.AddTimer(timer);
    timer.Start();
    for (int round = 0; round < 3; ++round) {
        time.Advance(10);
        service.Update();
    }
    EXPECT_EQ(listener.expiries, 3);
}

TEST(WallClockTest, TicksOnceASecondAndReportsWhatIsDue) {
    struct Listener : engine::Living {
        void OnTick(MonitoredWallClockTime&) { heard += "."; }
        void OnExpired(MonitoredWallClockTime&) {
            heard += "!";
            // Destroys the second monitor in the middle of the clock's Update, when both are due
            // at 12:00:03. Its own expiry must then go unreported, which is why a single "!" is
            // expected.
            other.reset();
        }
        std::string heard;
        std::unique_ptr<MonitoredWallClockTime> other;
    } listener;
    FakeTime trusted;
    FakeClock device;
    // The quarter second shows that the clock reports whole seconds, and it keeps the half-second
    // steps below from landing exactly on a second.
    device.now = DateTime::Utc(2026, 1, 1, 12) + TimeSpan::Seconds(0.25);
    WallClockService clock(trusted, device);
    EXPECT_EQ(clock.ClockUtc(), DateTime::Utc(2026, 1, 1, 12));
    EXPECT_EQ(clock.ClockLocal(), DateTime::Utc(2026, 1, 1, 13));
    EXPECT_EQ(clock.UtcNow(), trusted.now);

    MonitoredWallClockTime monitor(clock, DateTime::Utc(2026, 1, 1, 12, 0, 3));
    listener.other = std::make_unique<MonitoredWallClockTime>(clock, DateTime::Utc(2026, 1, 1, 12, 0, 3));
    monitor.TickedEvent.Add(&listener, &Listener::OnTick);
    monitor.ExpiredEvent.Add(&listener, &Listener::OnExpired);
    listener.other->ExpiredEvent.Add(&listener, &Listener::OnExpired);
    // The device goes from 12:00:00.25 to 12:00:05.25. The monitor ticks at seconds 1, 2 and 3,
    // expires after its third tick, and stays silent for seconds 4 and 5.
    for (int i = 0; i < 10; ++i) {
        device.Advance(TimeSpan::Seconds(0.5));
        clock.Update();
    }
    EXPECT_EQ(listener.heard, "...!");

    // The device now says 11:00:05, but the clock holds 12:00:05 and does not run backwards. With
    // the debug offset it follows the device again: 11:00:05 plus one day.
    device.Advance(TimeSpan::Hours(-1));
    clock.Update();
    EXPECT_EQ(clock.ClockUtc(), DateTime::Utc(2026, 1, 1, 12, 0, 5));
    clock.SetDebugOffset(TimeSpan::Days(1));
    clock.Update();
    EXPECT_EQ(clock.ClockUtc(), DateTime::Utc(2026, 1, 2, 11, 0, 5));
}

TEST(TimeAugmentationTest, ChannelsHaveTheirOwnSpeed) {
    engine::FrameTime time;
    time.Step(0.05f);
    // With 1 given here, channel 0 takes a scale, 0.05 * 0.5 = 0.025. Setting a scale on channel 1
    // has no effect, so it runs at the plain 0.05, and asking about channel -1 is answered with
    // false.
    TimeAugmentationService service(time, 1);
    service.SetTimeScale(0, 0.5f);
    service.SetTimeScale(1, 3);
    EXPECT_FLOAT_EQ(service.DeltaTime(0), 0.025f);
    EXPECT_FLOAT_EQ(service.DeltaTime(1), 0.05f);
    EXPECT_TRUE(service.HasAugmentation(0));
    EXPECT_FALSE(service.HasAugmentation(-1));
    service.ResetAllTimeScales();
    EXPECT_FALSE(service.HasAugmentation(0));
}

}  // namespace
