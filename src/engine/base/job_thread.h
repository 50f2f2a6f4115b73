#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <future>
#include <limits>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

namespace engine {

// A thread that does jobs, the most urgent one first and equals in their order. It owns what it reads.
class JobThread {
public:
    using Job = std::function<void()>;
    using Ticket = std::uint64_t;

    JobThread() : m_thread([this] { Work(); }) {}
    // Waits for the jobs that are left.
    ~JobThread();

    // Adds a job, which must not throw. The ticket lets its owner wait for it.
    Ticket Post(Job job, int priority = 0);
    void WaitFor(Ticket ticket);

    // The future has what the call returns or throws.
    template <class Call, class T = std::invoke_result_t<Call&>>
    std::shared_future<T> Start(Call call, int priority = 0) {
        const auto work = std::make_shared<std::packaged_task<T()>>(std::move(call));
        std::shared_future<T> result = work->get_future();
        Post([work] { (*work)(); }, priority);
        return result;
    }
    // Does a job before this returns, and throws what it has thrown.
    void Run(const Job& job) { Start(std::cref(job)).get(); }

private:
    static constexpr int k_last = std::numeric_limits<int>::min();

    struct Posted {
        Job job;
        int priority;
        Ticket ticket;
    };

    void Work();
    bool IsOpen(Ticket ticket) const;

    std::mutex m_lock;
    std::condition_variable m_posted, m_done;
    std::list<Posted> m_jobs;  // in the order in which they will be done
    Ticket m_lastPosted = 0;
    std::optional<Ticket> m_current;  // the ticket of the job that is being done
    std::thread m_thread;
};

// Whether the future has its result, so that get() wouldn't wait.
template <class T>
bool IsReady(const std::shared_future<T>& future) {
    return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace engine
