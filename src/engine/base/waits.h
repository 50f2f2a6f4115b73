#pragma once

#include <functional>
#include <memory>
#include <stop_token>
#include <type_traits>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/main_loop.h"
#include "engine/base/task.h"

// What tasks wait for besides frames. Each wait is a task itself: it can be kept, asked and combined. One that is over
// already doesn't wait at all; one whose token is stopped ends with Cancelled.
namespace engine {

class IDeviceClock;

// Waits in scaled time, which stands still with the game and runs as fast as the frames do. For what the player watches.
Task<> GameSeconds(float seconds, std::stop_token stop = {});
// Waits by the clock, however fast frames run. For time-outs and retries. The clock must outlive whoever holds the task.
Task<> Delay(const IDeviceClock& clock, TimeSpan span, std::stop_token stop = {});
// Waits until the condition is true. It is asked now and then once a frame, for as long as somebody holds or awaits the task.
Task<> WaitUntil(std::function<bool()> condition, std::stop_token stop = {});
// Waits for the token to be stopped; the task is then done, not cancelled: co_await WhenAny(answer, WhenStopped(stop)).
Task<> WhenStopped(std::stop_token stop);

inline Task<> CompletedTask() {
    TaskSource<> source;
    source.SetResult();
    return source.GetTask();
}
template <class T>
Task<T> CompletedTask(T value) {
    TaskSource<T> source;
    source.SetResult(std::move(value));
    return source.GetTask();
}

namespace detail {

using Outcomes = std::vector<std::shared_ptr<TaskOutcome>>;

Task<> WhenAll(Outcomes outcomes);
Task<std::size_t> WhenAny(Outcomes outcomes);
// Does the work on a thread of its own. `finish` is called on the main thread, with the error of `work` if it had one.
void StartWorker(std::function<void()> work, std::function<void(std::exception_ptr)> finish);

template <class T>
Outcomes OutcomesOf(const std::vector<Task<T>>& tasks) {
    Outcomes outcomes;
    for (const Task<T>& task : tasks) outcomes.push_back(task.Outcome());
    return outcomes;
}

}  // namespace detail

// Waits for all tasks, also when one fails, and then ends with the error of the first that has one.
template <class... T>
Task<> WhenAll(const Task<T>&... tasks) {
    return detail::WhenAll({tasks.Outcome()...});
}
template <class T>
Task<> WhenAll(const std::vector<Task<T>>& tasks) {
    return detail::WhenAll(detail::OutcomesOf(tasks));
}

// Waits for the first task that is completed, in whatever way, and answers its index. The others run on.
template <class... T>
Task<std::size_t> WhenAny(const Task<T>&... tasks) {
    return detail::WhenAny({tasks.Outcome()...});
}
template <class T>
Task<std::size_t> WhenAny(const std::vector<Task<T>>& tasks) {
    return detail::WhenAny(detail::OutcomesOf(tasks));
}

// Makes the call on a thread of its own and gives its result or its error. The call runs to its end even if the caller
// goes first, so it takes copies of what it needs. The game's end waits for it.
template <class Call, class T = std::invoke_result_t<Call&>>
Task<T> OnWorker(Call call) {
    struct Job {
        Call call;
        std::optional<typename TaskResult<T>::Value> value;
    };
    const auto job = std::make_shared<Job>(Job{std::move(call), {}});
    const auto work = [job] {
        if constexpr (std::is_void_v<T>) {
            job->call();
            job->value.emplace();
        } else {
            job->value.emplace(job->call());
        }
    };
    TaskSource<T> source;
    detail::StartWorker(work, [job, source](std::exception_ptr error) mutable {
        if (error) return source.SetError(std::move(error));
        source.SetResult(std::move(*job->value));
    });
    return source.GetTask();
}

// Lets one task at a time through, in the order of their coming: const auto held = co_await m_lock.Take();
class TaskLock {
    struct State;

public:
    // The turn of one task. When it goes, however that task ends, the next one is let through.
    class [[nodiscard]] Held {
    public:
        explicit Held(std::shared_ptr<State> state) : m_state(std::move(state)) {}
        Held(Held&&) = default;
        ~Held();

    private:
        std::shared_ptr<State> m_state;
    };

    TaskLock();

    [[nodiscard]] Task<Held> Take();
    bool IsTaken() const;

private:
    std::shared_ptr<State> m_state;
};

}  // namespace engine
