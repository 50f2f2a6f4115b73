/*
 * Builds waits out of conditions that the main loop asks again until they hold. WatchedTask checks
 * right away and leaves the check with the loop only if the task still runs; the waits for time,
 * tokens and other tasks all go through it. StartWorker watches a thread in the same way, so its
 * finish is called from the loop. TaskLock needs no polling: a Held passes the turn on when it is
 * destroyed.
 */
#include "engine/base/waits.h"

#include <algorithm>
#include <deque>
#include <future>

#include "engine/app/device_clock.h"
#include "engine/base/job_thread.h"

namespace engine {

namespace {

// A task that `check` completes, now or in a later pass. It is given up when nobody holds it any more.
template <class T, class Check>
Task<T> WatchedTask(Check check) {
    const auto result = std::make_shared<TaskResult<T>>();
    // Holds the result weakly, since a strong pointer here would keep it alive and the watch would
    // never notice that nobody wants it.
    const auto isOver = [check = std::move(check), weak = std::weak_ptr(result)] {
        const auto held = weak.lock();
        if (!held) return true;
        try {
            check(*held);
        } catch (...) {
            held->Fail(std::current_exception());
        }
        return held->Status() != TaskStatus::Running;
    };
    if (!isOver()) MainLoop::Current().Watch(isOver);
    return Task<T>(result);
}

bool IsStillRunning(const std::shared_ptr<TaskOutcome>& outcome) { return outcome->Status() == TaskStatus::Running; }

}  // namespace

Task<> WaitUntil(std::function<bool()> condition, std::stop_token stop) {
    return WatchedTask<void>([condition = std::move(condition), stop = std::move(stop)](TaskResult<void>& result) {
        // Asked first, so a stopped token wins even when the condition holds; WatchedTask turns
        // the throw into a cancelled result.
        if (stop.stop_requested()) throw Cancelled("Cancelled");
        if (condition()) result.Set({});
    });
}

Task<> GameSeconds(float seconds, std::stop_token stop) {
    // Ten frames of 0.1 add up to slightly less than 1 in doubles; without this margin the wait
    // would take another frame.
    constexpr double k_roundingOfFrames = 1e-5;
    const MainLoop& loop = MainLoop::Current();
    const double end = loop.GameTime() + seconds - k_roundingOfFrames;
    return WaitUntil([&loop, end] { return loop.GameTime() >= end; }, std::move(stop));
}

Task<> Delay(const IDeviceClock& clock, TimeSpan span, std::stop_token stop) {
    const std::int64_t start = clock.MonotonicTicks();
    return WaitUntil([&clock, start, span] { return clock.MonotonicTicks() - start >= span.ticks; }, std::move(stop));
}

Task<> WhenStopped(std::stop_token stop) {
    return WaitUntil([stop = std::move(stop)] { return stop.stop_requested(); });
}

Task<> detail::WhenAll(Outcomes outcomes) {
    return WatchedTask<void>([outcomes = std::move(outcomes)](TaskResult<void>& result) {
        if (std::any_of(outcomes.begin(), outcomes.end(), IsStillRunning)) return;
        // Marks only the first error as seen; a later failure that nobody looks at is still logged
        // when its outcome goes.
        for (const auto& outcome : outcomes) outcome->ThrowUnlessDone();
        result.Set({});
    });
}

Task<std::size_t> detail::WhenAny(Outcomes outcomes) {
    if (outcomes.empty()) throw Error("There is no first of no tasks");
    return WatchedTask<std::size_t>([outcomes = std::move(outcomes)](TaskResult<std::size_t>& result) {
        // If several have ended by this pass, the lowest index wins.
        const auto first = std::find_if_not(outcomes.begin(), outcomes.end(), IsStillRunning);
        if (first != outcomes.end()) result.Set(static_cast<std::size_t>(first - outcomes.begin()));
    });
}

void detail::StartWorker(std::function<void()> work, std::function<void(std::exception_ptr)> finish) {
    MainLoop& loop = MainLoop::Current();
    // The last copy of a std::async future blocks until its thread ends, so dropping this watch
    // waits for the work.
    loop.Watch([thread = std::async(std::launch::async, std::move(work)).share(), finish = std::move(finish)] {
        if (!IsReady(thread)) return false;
        std::exception_ptr error;
        try {
            thread.get();
        } catch (...) {
            error = std::current_exception();
        }
        finish(error);
        return true;
    });
}

struct TaskLock::State {
    bool isTaken = false;
    std::deque<std::weak_ptr<TaskResult<Held>>> waiting;  // the waiting tasks; an expired entry is a task that has ended meanwhile
};

TaskLock::TaskLock() : m_state(std::make_shared<State>()) {}

Task<TaskLock::Held> TaskLock::Take() {
    const auto turn = std::make_shared<TaskResult<Held>>();
    if (std::exchange(m_state->isTaken, true)) {
        m_state->waiting.push_back(turn);
    } else {
        turn->Set(Held(m_state));
    }
    return Task<Held>(turn);
}

bool TaskLock::IsTaken() const { return m_state->isTaken; }

TaskLock::Held::~Held() {
    // A moved-from Held has no state and so no turn to pass on.
    if (!m_state) return;
    while (!m_state->waiting.empty()) {
        const auto next = m_state->waiting.front().lock();
        m_state->waiting.pop_front();
        if (next) {
            // isTaken stays true, so nobody can slip in between.
            next->Set(Held(m_state));
            return;
        }
    }
    m_state->isTaken = false;
}

}  // namespace engine
